import type { Body } from '../api'
import { perAccount } from './account'
import { LOGO_PATH } from './files'

/** One document for the narrator's voice, the never-say list and the brand. */
export const contentSettingsOf = perAccount(({ persona, profile }): Body => {
  const isNew = persona === 'newcomer'
  return {
    voice: 'female',
    never_say: isNew ? [] : ['پیش‌بینی قطعی قیمت', 'نام رقبا'],
    brand_name: isNew ? '' : profile.agency_name,
    brand_color: '#1f6f5c',
    brand_logo_url: persona === 'main' ? LOGO_PATH : '',
    writing_tone: 'friendly',
  }
})

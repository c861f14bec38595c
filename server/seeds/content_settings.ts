import type { Body } from '../api'
import { picturePath } from '../pictures/picture'
import { perAccount } from './account'

/** One document for the narrator's voice, the never-say list and the brand. */
export const contentSettingsOf = perAccount(({ persona, profile }): Body => {
  const isNew = persona === 'newcomer'
  return {
    voice: 'female',
    never_say: isNew ? [] : ['پیش‌بینی قطعی قیمت', 'نام رقبا'],
    brand_name: isNew ? '' : profile.agency_name,
    brand_color: '#1f6f5c',
    brand_logo_url: persona === 'main' ? picturePath(1, 'villa') : '',
    writing_tone: 'friendly',
  }
})

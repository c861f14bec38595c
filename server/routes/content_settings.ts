import { countCharacters } from '../../src/core/utils/characters'
import { api, type Body, bodyOf, ok, refuseInvalid, signedIn, textOf } from '../api'
import { contentSettingsOf } from '../seeds/content_settings'

export const contentSettingsRoutes = api()
  .get('/content/settings', c => ok(c, contentSettingsOf(signedIn(c))))
  .patch('/content/settings', async c => {
    const settings = contentSettingsOf(signedIn(c))
    const edited = { ...settings, ...(await bodyOf(c)) }
    refuseInvalid(problemsOf(edited))
    return ok(c, Object.assign(settings, edited))
  })

function problemsOf({ voice, never_say: items }: Body): Record<string, string> {
  if (voice !== 'female' && voice !== 'male') return { voice: 'صدای گوینده را انتخاب کنید' }
  if (!Array.isArray(items) || items.length > 30) return { never_say: 'فهرست «هرگز نگو» حداکثر ۳۰ مورد می‌گیرد' }
  const hasLongItem = items.some(item => countCharacters(textOf(item)) > 100)
  return hasLongItem ? { never_say: 'هر مورد «هرگز نگو» حداکثر ۱۰۰ نویسه باشد' } : {}
}

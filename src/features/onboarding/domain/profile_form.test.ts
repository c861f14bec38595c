import { expect, test } from 'vitest'
import { ContentSettingsDoc } from './content_settings_doc'
import { addNeighborhood } from './neighborhoods'
import { parseNeverSay } from './never_say'
import { OnboardingProfile } from './onboarding_profile'
import { fieldErrors, isValidEmail, missingForPublish, profileFormValues, toPublishUpdate } from './profile_form'
import { publicPreview } from './public_preview'
import { stepIdForFields, suggestedOnboardingStep } from './wizard_steps'

const profileOf = (members: object) => OnboardingProfile.fromJson({ id: '1', ...members })
const formOf = (members: object) => profileFormValues(profileOf(members))
const COMPLETE = { full_name: 'نگار', headline: 'مشاور', bio: 'سلام', city: 'قم' }

test.each([
  [" O'Neil+x@Mail.Example.COM ", true],
  ['a..b@example.com', false],
  ['.a@example.com', false],
  ['a.@example.com', false],
  ['a@-example.com', false],
  ['a@example.c', false],
])('the e-mail address "%s" passes: %s', (text, isValid) => {
  expect(isValidEmail(text)).toBe(isValid)
})

test('a name of spaces is an error, but a phone number or an e-mail address of spaces is not', () => {
  const values = formOf({ full_name: ' ', phone: ' ', email: ' ', bio: 'سلام' })
  expect(Object.keys(fieldErrors(values))).toEqual(['full_name'])
  expect(missingForPublish(values)).toEqual(['نام و نام خانوادگی', 'شهر', 'عنوان یک‌خطی'])
})

test('the body of a save has every key and tidy texts, but keeps the case of the e-mail address', () => {
  const neighborhoods = [{ name: ' ' }, { name: ' پونک ', description: ' ' }, { name: 'ونک', description: ' شمال ' }]
  const values = formOf({ full_name: ' نگار ', phone: '+۹۸ 912 123 4567', email: ' A@B.ir ', neighborhoods })
  expect(toPublishUpdate(values, false)).toStrictEqual({
    full_name: 'نگار',
    headline: '',
    agency_name: '',
    city: '',
    phone: '09121234567',
    email: 'A@B.ir',
    bio: '',
    avatar_url: '',
    intro_video_url: '',
    neighborhoods: [{ name: 'پونک' }, { name: 'ونک', description: 'شمال' }],
    is_published: false,
  })
})

test('no neighbourhood is added twice, blank, or as the thirteenth', () => {
  const twelve = Array.from({ length: 12 }, (_, index) => ({ name: ` ${index}`, description: null }))
  const eleven = twelve.slice(1)
  expect(addNeighborhood(twelve, 'ونک')).toBe(twelve)
  for (const text of ['1 ', ' ']) expect(addNeighborhood(eleven, text)).toBe(eleven)
  expect(addNeighborhood(eleven, ' ونک ').at(11)?.name).toBe('ونک')
})

test.each([
  [{}, 4],
  [{ is_published: true }, 0],
  [{ bio: null }, 0],
  [{ headline: ' ', city: '' }, 0],
  [{ city: ' ' }, 1],
])('with a complete profile except for %o, the wizard opens on the step with index %i', (change, index) => {
  expect(suggestedOnboardingStep(profileOf({ ...COMPLETE, ...change }))).toBe(index)
})

test.each([
  [['city', 'email'], 'profile'],
  [['slug', 'neighborhoods'], 'location'],
  [['is_published', 'slogan'], null],
])('errors in the fields %o lead to the step %s', (keys, id) => {
  expect(stepIdForFields(keys)).toBe(id)
})

test('without a slug, the preview says that an address will follow, and has no link', () => {
  const [address, ...rest] = publicPreview(formOf({ neighborhoods: [{ name: ' ' }], avatar_url: ' ' }), '', String)
  expect(address).toMatchObject({ value: 'پس از ذخیرهٔ نام، خودکار ساخته می‌شود', filled: false, link: null })
  expect(rest.map(row => row.value)).toEqual(Array(10).fill('خالی است؛ روی صفحه نمایش داده نمی‌شود'))
})

test('the never-say text splits at every separator and keeps first occurrences', () => {
  expect(parseNeverSay('قیمت قطعی، سیاست;رقبا\r\n\n سیاست ,')).toEqual(['قیمت قطعی', 'سیاست', 'رقبا'])
})

test('the settings are read leniently, but a never-say value that is no list is an error', () => {
  const doc = ContentSettingsDoc.fromJson({ voice: 'Male', never_say: [1, 'x'] })
  expect(doc).toMatchObject({ voice: 'female', neverSay: ['1', 'x'] })
  expect(ContentSettingsDoc.fromJson({ never_say: null }).neverSay).toEqual([])
  expect(() => ContentSettingsDoc.fromJson({ never_say: 'x' })).toThrow(TypeError)
})

import { expect, test } from 'vitest'
import { AiTool } from '~/core/ai_tools/ai_tools_models'
import { portraitValidation, referenceLimit } from './portrait_request'

const paths = (count: number) => Array<string>(count).fill('/a.jpg')

test.each([
  [paths(4), ` ${'ا'.repeat(500)} `, null],
  [paths(5), '', 'بین یک تا چهار عکس انتخاب کنید.'],
  [['//host/a.jpg'], 'دفتر', 'عکس مرجع معتبر نیست.'],
  [['https://host/a.jpg'], 'دفتر', 'عکس مرجع معتبر نیست.'],
  [paths(1), '  ', 'پس‌زمینه را توضیح دهید.'],
  [paths(1), '🏠'.repeat(251), 'توضیح پس‌زمینه حداکثر ۵۰۰ نویسه است.'],
])('the message for the photos $0 and the background $1: $2', (references, background, refusal) => {
  expect(portraitValidation(references, background)).toBe(refusal)
})

test('the form takes one to four photos, whatever the catalogue says', () => {
  const limitAt = (most: number) => referenceLimit(AiTool.fromJson({ max_reference_images: most }))
  expect([0, 2.9, 6].map(limitAt)).toEqual([1, 2, 4])
})

import { expect, test } from 'vitest'
import { countCharacters, countCodePoints, takeCharacters } from './characters'

test('a flag and a letter with its mark are one character and two code points each', () => {
  const text = '🇮🇷ه\u0654🏠'
  expect([countCharacters(text), countCodePoints(text)]).toEqual([3, 5])
  expect(takeCharacters(text, 2)).toBe('🇮🇷ه\u0654')
})

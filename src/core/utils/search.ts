import { normalizeDigits } from './number'

/**
 * A text without the ways in which it is typed differently: blanks and joiners, Arabic letter forms, vowel marks, the
 * signs on alef, the script of its digits, and capitals. For comparing only.
 */
export function searchKey(text: string): string {
  // Decomposed, «آ» is an alef and a mark, and a letter's presentation form is the letter.
  return normalizeDigits(text.normalize('NFKD'))
    .replace(/[\p{M}\p{Cf}\s\u0640]/gu, '')
    .replace(/[\u064a\u0649]/g, 'ی')
    .replaceAll('\u0643', 'ک')
    .replace(/[\u0629\u06d5]/g, 'ه')
    .toLowerCase()
}

/** A blank query matches every text. */
export function matchesSearch(text: string, query: string): boolean {
  return searchKey(text).includes(searchKey(query))
}

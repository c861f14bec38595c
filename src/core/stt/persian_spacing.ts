const PREFIXES = new Set(['می', 'نمی'])
const SUFFIXES = new Set(['ها', 'های', 'هایی', 'هایش', 'هایشان', 'تر', 'ترین', 'تری'])
const SUFFIXES_AFTER_HEH = new Set(['اش', 'ای'])
const BEGINS_WITH_PERSIAN_LETTER = /^[\u0621-\u06cc]/

/** Joins the prefixes and suffixes that a speech engine writes apart, with the zero-width non-joiner. */
export function persianSpacing(text: string): string {
  const words: string[] = []
  for (const word of text.split(' ')) {
    words.push(shouldJoin(words.at(-1) ?? '', word) ? `${words.pop()}\u200c${word}` : word)
  }
  return words.join(' ')
}

function shouldJoin(previous: string, word: string) {
  if (PREFIXES.has(previous)) return BEGINS_WITH_PERSIAN_LETTER.test(word)
  return previous !== '' && (SUFFIXES.has(word) || (SUFFIXES_AFTER_HEH.has(word) && previous.endsWith('ه')))
}

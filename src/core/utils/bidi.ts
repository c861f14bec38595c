/** Keeps a number, a time or a Latin name left to right inside a Persian text. In markup, `<bdi>` does the same. */
export const isolateLtr = (text: string): string => `\u2066${text}\u2069`

/** Returns "rtl" for a text with any Persian letter or digit, because a Persian text may begin with a Latin word. */
export const directionOf = (text: string): 'rtl' | 'ltr' => (/\p{Script=Arabic}/u.test(text) ? 'rtl' : 'ltr')

export const PERSIAN_LETTER = /(?=\p{L})\p{Script=Arabic}/u

/** Tells whether a line has letters, but no Persian ones. Unlike in `directionOf`, Persian digits do not count. */
export const isLatinAlone = (line: string): boolean => /\p{L}/u.test(line) && !PERSIAN_LETTER.test(line)

/** Keeps a text of any language, such as a title, from reordering the sentence around it. */
export const isolate = (text: string): string =>
  directionOf(text) === 'rtl' ? `\u2067${text}\u2069` : isolateLtr(text)

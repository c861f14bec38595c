/** Keeps a number, a time or a Latin name left to right inside a Persian text. In markup, `<bdi>` does the same. */
export const isolateLtr = (text: string): string => `\u2066${text}\u2069`

/** Keeps a text of any language, such as a title, from reordering the sentence around it. */
export const isolate = (text: string): string => `\u2068${text}\u2069`

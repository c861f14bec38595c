let count = 0

/** The prefix, the time in microseconds and a running number: for items of the document, and for their files. */
export function newId(prefix: string): string {
  return `${prefix}-${Date.now() * 1000}-${++count}`
}

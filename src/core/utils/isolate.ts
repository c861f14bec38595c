/** Keeps a phone number or a user name left to right inside a Persian sentence, where its groups would swap places. */
export function isolateLtr(text: string): string {
  return `\u2066${text}\u2069`
}

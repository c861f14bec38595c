/** A version-4 UUID. `crypto.randomUUID` is missing where a phone opens the app by a plain http address. */
export function contactRequestId(): string {
  const digits = Array.from(crypto.getRandomValues(new Uint8Array(16)), (random, index) => {
    const byte = index === 6 ? (random & 0x0f) | 0x40 : index === 8 ? (random & 0x3f) | 0x80 : random
    return byte.toString(16).padStart(2, '0')
  })
  return digits.join('').replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

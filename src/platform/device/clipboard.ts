export const clipboard = {
  /** Rejects with a `DOMException` without a recent tap, without the permission, and outside https. */
  async writeText(text: string): Promise<void> {
    if (!globalThis.navigator?.clipboard) throw new DOMException('No clipboard here', 'NotSupportedError')
    await navigator.clipboard.writeText(text)
  },
}

// Browsers round the memory to a power of two, so a phone with 3 GB may report 2. Only Chromium reports any.

export const deviceMemory = {
  /** Zero when the browser does not tell. */
  totalBytes: (): number => ((navigator as { deviceMemory?: number }).deviceMemory ?? 0) * 2 ** 30,
}

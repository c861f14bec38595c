// Only Chromium names the phone, and only over https.

interface UserAgentData {
  getHighEntropyValues(hints: string[]): Promise<{ model?: string; platformVersion?: string }>
}

export const deviceDescription = {
  /** Returns empty texts for what the browser does not tell. */
  async read(): Promise<{ model: string; os: string; locale: string }> {
    const { userAgentData, language } = navigator as Navigator & { userAgentData?: UserAgentData }
    const told = await userAgentData?.getHighEntropyValues(['model', 'platformVersion']).catch(() => undefined)
    return { model: told?.model ?? '', os: told?.platformVersion ?? '', locale: language }
  },
}

// A page can't read an SMS. Chrome on Android hands over the code alone, after asking the agent, and only from a message
// whose last line is "@HOST #CODE". Elsewhere nothing comes, and the keyboard's own suggestion has to do.
export const smsConsent = {
  /** The code of the next such SMS; null when it was declined or can't be had. One wait at a time: abort the last. */
  async next(signal: AbortSignal): Promise<string | null> {
    if (!('OTPCredential' in globalThis)) return null
    const request = { otp: { transport: ['sms'] }, signal }
    // Aborted, declined or timed out: the agent types the code.
    const credential = await navigator.credentials.get(request).catch(() => null)
    return (credential as { code?: string } | null)?.code ?? null
  },
}

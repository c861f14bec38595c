/** No failure of push messaging reaches the agent: each is one line of the debug output. */
export function logPushFailure(what: string, error: unknown): void {
  console.debug(`push: ${what} (${error})`)
}

import { onTestFinished } from 'vitest'
import { readServerClock } from '~/core/network/server_clock'

/** Puts the phone's clock `byMs` behind the server's until the test ends, or ahead of it if `byMs` is negative. */
export function delayPhoneClock(byMs: number): void {
  const learn = (serverMs: number) =>
    readServerClock(new Response(null, { headers: { Date: new Date(serverMs).toUTCString() } }), Date.now())
  learn(Date.now() + byMs)
  onTestFinished(() => learn(Date.now()))
}

import { padTwo, toPersianDigits } from './number'

/** Whole minutes and seconds; a started second does not count. */
export function recordingClock(durationMs: number): string {
  const seconds = Math.floor(durationMs / 1000)
  return toPersianDigits(`${Math.floor(seconds / 60)}:${padTwo(seconds % 60)}`)
}

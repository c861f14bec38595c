import { isJsonObject } from '~/core/network/json'
import { sharedPreferencesProvider } from '~/core/storage/shared_preferences'
import { family, provider } from '~/platform/providers/container'
import type { Preferences } from '~/platform/storage/preferences'
import { padTwo } from './number'

export interface TimeOfDay {
  readonly hour: number
  readonly minute: number
}

/** How often each time of day was picked, under keys such as "09:30". */
type Counts = ReadonlyMap<string, number>

const MAX_SUGGESTIONS = 3

/** Remembers on this device which times of day the agent picks, to suggest them again. */
export class TimePickHistory {
  readonly #preferences: Preferences
  readonly #key: string

  constructor(preferences: Preferences, scope: string) {
    this.#preferences = preferences
    this.#key = `zolevane.time_picks.${scope}`
  }

  get counts(): Counts {
    const members = Object.entries(readObject(this.#preferences.get(this.#key) ?? '{}'))
    return new Map(members.map(([key, count]) => [key, Number.isInteger(count) ? Number(count) : 0]))
  }

  record(time: TimeOfDay): Promise<void> {
    const { counts } = this
    const key = timeKey(time)
    const raised = { ...Object.fromEntries(counts), [key]: (counts.get(key) ?? 0) + 1 }
    return this.#preferences.set(this.#key, JSON.stringify(raised))
  }

  suggestions(defaults: readonly TimeOfDay[]): TimeOfDay[] {
    return topPickedTimes(this.counts, defaults)
  }
}

export const timePickHistoryProvider = family((scope: string) =>
  provider(ref => new TimePickHistory(ref.watch(sharedPreferencesProvider), scope)),
)

export function timeKey({ hour, minute }: TimeOfDay): string {
  return `${padTwo(hour)}:${padTwo(minute)}`
}

export function parseTimeKey(key: string): TimeOfDay | null {
  const match = /^(\d+):(\d+)$/.exec(key)
  if (!match) return null
  const time = { hour: Number(match[1]), minute: Number(match[2]) }
  return time.hour < 24 && time.minute < 60 ? time : null
}

/** Returns the times that were picked most, of equals the earlier in the day first, and then the defaults. */
export function topPickedTimes(counts: Counts, defaults: readonly TimeOfDay[]): TimeOfDay[] {
  const picked = [...counts]
    .sort(([keyA, countA], [keyB, countB]) => countB - countA || (keyA < keyB ? -1 : 1))
    .flatMap(([key]) => parseTimeKey(key) ?? [])
  const distinct = new Map([...picked, ...defaults].map(time => [timeKey(time), time]))
  return [...distinct.values()].slice(0, MAX_SUGGESTIONS)
}

/** A damaged entry reads as empty, and the next pick overwrites it. */
function readObject(text: string) {
  try {
    const value: unknown = JSON.parse(text)
    return isJsonObject(value) ? value : {}
  } catch {
    return {}
  }
}

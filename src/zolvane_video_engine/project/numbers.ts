/** The lower bound wins where the bounds cross, and stands in for what is no number. */
export function clamp(value: number, min: number, max: number): number {
  return value > min ? Math.max(min, Math.min(value, max)) : min
}

/** To the nearest 0.01, the step of every time that the agent sets. */
export function round2(value: number): number {
  return Math.round(value * 100) / 100 || 0
}

/** What sums of seconds may be off by. */
export const EPSILON = 1e-9

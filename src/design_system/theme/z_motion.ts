import { display } from '~/platform/device/display'

/** The durations and curves of `z_tokens.css`, for animations that are made in code. */
export const ZMotion = { fastMs: 150, mediumMs: 250, slowMs: 400 } as const

export type ZCurve = 'standard' | 'back-out' | 'decelerate' | 'accelerate' | 'emphasized'

/** The curve as an `easing` of the Web Animations API. */
export function curve(name: ZCurve): string {
  return getComputedStyle(document.documentElement).getPropertyValue(`--ease-${name}`)
}

/** The duration, or zero when the phone asks to reduce motion. */
export function motion(durationMs: number): number {
  return display.reduceMotion() ? 0 : durationMs
}

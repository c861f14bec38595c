import { display } from '~/platform/device/display'

/** The durations and curves of `z_tokens.css`, for animations that are made in code. */
export const ZMotion = { fastMs: 150, mediumMs: 250, slowMs: 400 } as const

export type ZCurve = 'standard' | 'back-out' | 'decelerate' | 'accelerate' | 'emphasized'

/** Returns the curve as an `easing` of the Web Animations API. */
export function curve(name: ZCurve): string {
  return getComputedStyle(document.documentElement).getPropertyValue(`--ease-${name}`)
}

/** Returns the duration, or zero if the phone asks for reduced motion. */
export function motion(durationMs: number): number {
  return display.reduceMotion() ? 0 : durationMs
}

/** The seconds by which a key moves a slider of the timeline. */
export const TIME_KEYS: Record<string, number> = {
  ArrowRight: 0.1,
  ArrowUp: 0.1,
  ArrowLeft: -0.1,
  ArrowDown: -0.1,
  PageUp: 1,
  PageDown: -1,
  Home: -1e6,
  End: 1e6,
}

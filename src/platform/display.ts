import { useSyncExternalStore } from 'react'

const DARK = '(prefers-color-scheme: dark)'

/** The phone's settings for how things look. */
export const display = {
  reduceMotion: (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches,
  /** 1 at the normal text size. Texts are sized in rem, so a test scales them by the root's `font-size`. */
  textScale: (): number => Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16,
}

export function usePrefersDark(): boolean {
  return useSyncExternalStore(onDarkChange, () => matchMedia(DARK).matches)
}

function onDarkChange(listener: () => void) {
  const query = matchMedia(DARK)
  query.addEventListener('change', listener)
  return () => query.removeEventListener('change', listener)
}

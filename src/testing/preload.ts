import { expect } from 'vitest'

const screens = import.meta.glob('../features/*/presentation/**/*_screen.tsx')

/** Fetches the screens of the feature that the test file lies in, so that their code counts against no test's time. */
export async function preloadOwnScreens(): Promise<void> {
  const feature = /\/src\/(features\/\w+)\//.exec(expect.getState().testPath ?? '')?.[1]
  const own = Object.entries(screens).filter(([path]) => path.startsWith(`../${feature}/`))
  await Promise.all(own.map(([, load]) => load()))
}

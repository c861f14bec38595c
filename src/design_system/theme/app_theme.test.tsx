import { expect, test, vi } from 'vitest'
import { BLANK } from '~/testing/blank_routes'
import { openApp } from '~/testing/open_app'
import { themeModeProvider } from './theme_mode_controller'

const LIGHT = 'rgb(249, 250, 251)'
const DARK = 'rgb(16, 24, 40)'
const background = () => getComputedStyle(document.body).backgroundColor

test.each([
  [undefined, 'light', LIGHT],
  ['dark', 'dark', DARK],
  ['Dark', 'light', LIGHT],
  ['system', 'system', LIGHT],
])('the stored mode %j starts as %s', async (stored, mode, colour) => {
  const { container } = await openApp(BLANK, { preferences: stored ? { 'zolevane.theme_mode': stored } : {} })
  expect([container.read(themeModeProvider), background()]).toEqual([mode, colour])
})

test('a chosen mode is stored; when the disk is full, it still shows, and the caller gets the error', async () => {
  const { container, preferences } = await openApp()
  const controller = container.read(themeModeProvider.notifier)
  await controller.select('system')
  expect(preferences.get('zolevane.theme_mode')).toBe('system')
  vi.spyOn(preferences, 'set').mockRejectedValue(new Error('full'))
  await expect(controller.select('dark')).rejects.toThrow('full')
  await expect.poll(background).toBe(DARK)
})

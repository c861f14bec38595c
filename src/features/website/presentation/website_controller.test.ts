import { expect, test, vi } from 'vitest'
import { ZToast } from '~/design_system/overlays/z_toast'
import { demoContainer } from '~/testing/demo_container'
import { WebsiteController } from './website_controller'

test("a slow save never writes one agent's profile into the next one's account", async () => {
  const { container, server, signIn } = demoContainer()
  const read = server.switches.holdNext('GET /me')
  const saving = new WebsiteController(container).publish(false)
  await expect.poll(() => server.received('GET /me')).toHaveLength(1)
  await signIn('trial')
  read.release()
  await saving
  expect(server.received('PATCH /me')).toEqual([])
})

test.each([
  ['loseNextAnswer', 'success', true],
  ['dropNext', 'error', false],
] as const)('after %s, the switch and the toast both tell what the server holds', async (fault, told, isPublished) => {
  const toast = vi.spyOn(ZToast, told)
  const { container, server } = demoContainer()
  const website = new WebsiteController(container)
  await website.publish(false)
  toast.mockClear()
  server.switches[fault]('PATCH /me')
  await website.publish(true)
  expect(toast).toHaveBeenCalledOnce()
  await expect.poll(() => website.state.profile?.isPublished).toBe(isPublished)
})

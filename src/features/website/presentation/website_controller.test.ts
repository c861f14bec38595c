import { expect, test } from 'vitest'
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

test('after a lost answer the switch shows what the server holds', async () => {
  const { container, server } = demoContainer()
  const website = new WebsiteController(container)
  await website.publish(false)
  server.switches.loseNextAnswer('PATCH /me')
  await website.publish(true)
  await expect.poll(() => website.state.profile?.isPublished).toBe(true)
})

import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'

test("the public page escapes the agent's texts, and shows none of them once it is withdrawn", async () => {
  const { server, account } = demoContainer()
  const visit = () => server.fetch(new Request('http://demo.test/agent/maryam-ahmadi'))
  Object.assign(account.profile, { full_name: '</title><script>', bio: '<script>', email: '"><script>@a.ir' })
  const page = await (await visit()).text()
  expect(page).toContain('املاک سپیدار')
  expect(page).not.toContain('<script>')

  account.profile.is_published = false
  const withdrawn = await visit()
  expect(withdrawn.status).toBe(404)
  expect(await withdrawn.text()).not.toContain('املاک سپیدار')
})

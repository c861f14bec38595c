import { expect, test } from 'vitest'
import { createServer } from './app'
import { TERMS_VERSION } from './seeds/account'
import { LineCut } from './switches'

function open() {
  const server = createServer()
  const account = server.demo.accounts.find(({ persona }) => persona === 'newcomer')
  const headers = { authorization: `Bearer ${server.demo.sessions.open(account?.id ?? '').access_token}` }
  const post = (path: string, body: unknown) =>
    server.fetch(new Request(`http://demo.test/v1${path}`, { method: 'POST', headers, body: JSON.stringify(body) }))
  return { server, account, post, acceptTerms: () => post('/me/terms', { accepted: true, version: TERMS_VERSION }) }
}

test('a dropped call changes nothing on the server, but a call whose answer is lost does', async () => {
  const { server, account, acceptTerms } = open()
  server.switches.dropNext('POST /me/*')
  server.switches.loseNextAnswer('POST /me/*')
  await expect(acceptTerms()).rejects.toThrow(LineCut)
  expect(account?.termsAcceptedAt).toBeNull()
  await expect(acceptTerms()).rejects.toThrow(LineCut)
  expect(account?.termsAcceptedAt).not.toBeNull()
})

test('the clock can be set over HTTP, and access tokens expire by it', async () => {
  const { post, acceptTerms } = open()
  await post('/demo/switches/setClock', [Date.now() + 2 * 3_600_000])
  expect((await acceptTerms()).status).toBe(401)
})

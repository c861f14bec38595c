import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { DEMO_NUMBERS } from '../../../../server/seeds/account'
import { authApiProvider } from './auth_api'

function open() {
  const demo = demoContainer()
  return { ...demo, api: demo.container.read(authApiProvider), lastCode: () => demo.log.at(-1)?.slice(-6) ?? '' }
}

test('the sign-in calls carry no token, and their 401 does not end a session', async () => {
  const { api, server, sessionStore } = open()
  await api.requestOtp(DEMO_NUMBERS.trial)
  for (const call of [
    api.verifyOtp(DEMO_NUMBERS.main, '0'),
    api.loginWithPassword(DEMO_NUMBERS.main, 'wrong'),
    api.resetPassword(DEMO_NUMBERS.main, '0', 'long-enough'),
  ].map(sent => sent.catch(error => error))) {
    expect(await call).toMatchObject({ statusCode: 401 })
  }
  expect(server.received('POST /auth/*/*').map(call => call.headers.authorization)).toEqual(Array(4).fill(undefined))
  expect(server.received('POST /auth/refresh')).toEqual([])
  expect(sessionStore.current).not.toBeNull()
})

test.each([
  [{ data: { has_password: false } }, 200, true],
  [{ data: {} }, 200, false],
  [{ data: { has_password: 0 } }, 200, false],
  [{ data: { has_password: false } }, 500, false],
])('the reply %j with status %d means that the account lacks a password: %s', async (reply, status, lacks) => {
  const { api, server } = open()
  server.switches.garbleNext('GET /auth/password', reply, status)
  expect(await api.lacksPassword()).toBe(lacks)
})

test('replies are read strictly: a wrong type or missing data is an error, and fractions are cut off', async () => {
  const { api, server } = open()
  const challenge = (data: unknown) => {
    server.switches.garbleNext('/auth/otp/request', { data })
    return api.requestOtp(DEMO_NUMBERS.main)
  }
  expect(await challenge({ resend_after: 30.9 })).toEqual({ expiresIn: 120, resendAfter: 30 })
  await expect(challenge({ resend_after: '30' })).rejects.toThrow(TypeError)
  await expect(challenge(null)).rejects.toThrow('پاسخ سرور ناقص بود')
  server.switches.garbleNext('/me/signup-gift', { data: null })
  expect(await api.signupGift()).toBeNull()
})

test('a code works once, for two minutes and five tries, and is not sent again at once', async () => {
  const { api, server, lastCode } = open()
  const verify = (code: string) => api.verifyOtp('+98 935 000 1122', code)
  const wait = (seconds: number) => server.switches.setClock(server.demo.now() + seconds * 1000)
  await api.requestOtp('09350001122')
  await expect(api.requestOtp('9350001122')).rejects.toMatchObject({ code: 'otp_rate_limited' })
  wait(121)
  await expect(verify(lastCode())).rejects.toMatchObject({ code: 'otp_expired' })

  await api.requestOtp('09350001122')
  for (let tries = 0; tries < 5; tries++) await expect(verify('x')).rejects.toMatchObject({ code: 'otp_invalid' })
  await expect(verify(lastCode())).rejects.toMatchObject({ code: 'otp_exhausted' })

  wait(31)
  await api.requestOtp('09350001122')
  expect(await verify(lastCode())).toMatchObject({ isNew: true })
  await expect(verify(lastCode())).rejects.toMatchObject({ code: 'otp_expired' })
})

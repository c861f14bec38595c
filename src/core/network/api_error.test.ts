import { expect, test, vi } from 'vitest'
import { TransportError } from '~/platform/network/http'
import { loadScript } from '~/platform/network/load_script'
import { AppException, actionableMessage, errorMessage, toApiError } from './api_error'
import { FieldErrors } from './field_errors'

const refusal = (status: number, more: object = {}) =>
  toApiError(status, { error: { code: 'refused', message: 'رد شد', ...more } })
const GENERIC = /^مشکلی از سمت ما/

test.each([
  ['a server fault with a request id', refusal(500, { request_id: 'r7' }), /^رد شد \(کد پیگیری: r7\)$/],
  ['a server fault without a request id', refusal(500), /^رد شد$/],
  ['a refusal with a request id', refusal(400, { request_id: 'r7' }), /^رد شد$/],
  ['a message that is a number', refusal(413, { message: 7 }), /^حجم فایل/],
  ['a gateway page', toApiError(502, null), /^سرویس موقت/],
  ['a read that met a bare fault', toApiError(500, null), /کار شما انجام نشد/],
  ['a write that met a bare fault, and may be done', toApiError(500, null, true), /^مشکلی از سمت ما پیش آمد\. /],
  ['an unlisted status', toApiError(418, null), /^درخواست انجام نشد/],
  ['a ready sentence', new AppException('پاسخ سرور ناقص بود'), /^پاسخ سرور ناقص بود$/],
  ['a Persian error', new Error('Bad state: نشد'), /^نشد$/],
  ['a broken raw read', new TransportError(), /^ارتباط با سرور/],
  ['a full disk', new DOMException('', 'QuotaExceededError'), /گوشی پر است/],
  ['an English error', new Error('boom'), GENERIC],
  ['an engine error that quotes Persian input', new SyntaxError('"خطا" is not valid JSON'), GENERIC],
  ['nothing', null, GENERIC],
])('the sentence that the agent reads for %s', (_, error, line) => {
  expect(errorMessage(error)).toMatch(line)
})

test.each([
  ['the line is down', () => Promise.reject(new TypeError('Failed to fetch')), /^ارتباط با سرور/],
  ['a release has replaced it', async () => new Response(), /^نسخهٔ تازه/],
])('the sentence for a tool whose code does not load, when %s', async (_, probe, line) => {
  vi.stubGlobal('navigator', {})
  vi.spyOn(globalThis, 'fetch').mockImplementation(probe)
  const missing = () => Promise.reject(new TypeError('Failed to fetch dynamically imported module'))
  expect(errorMessage(await loadScript(missing).catch(error => error))).toMatch(line)
})

test.each([
  [{ mobile: 'نادرست' }, 'نادرست'],
  [{ mobile: 'نادرست', name: 'خالی' }, 'رد شد'],
  [{ mobile: 'نادرست', name: ['خالی'] }, 'رد شد'],
])("an action without a form shows a field's message only if the server sent no other: %j", (fields, line) => {
  expect(actionableMessage(refusal(422, { fields }))).toBe(line)
})

test("a form takes only its own fields' messages, and its listeners are called once", () => {
  const errors = new FieldErrors()
  const told = vi.fn()
  errors.subscribe(told)
  errors.clear()
  expect(errors.apply(refusal(422, { fields: { a: 'یک', b: 'دو', c: 'سه' } }), ['a', 'b'])).toBe(true)
  expect([errors.get('a'), errors.get('c'), told.mock.calls.length]).toEqual(['یک', null, 1])
  expect(errors.apply(new Error('other'), ['a'])).toBe(false)
  expect([errors.isEmpty, told.mock.calls.length]).toEqual([true, 2])
})

import { expect, test } from 'vitest'
import { resolveRedirect } from './guard'

test.each([
  ['/leads', false, 'loading', 'unknown', undefined],
  ['/terms', false, 'anonymous', 'unknown', '/login'],
  ['/login', false, 'anonymous', 'unknown', undefined],
  ['/login', false, 'authenticated', 'required', '/'],
  ['/login', true, 'authenticated', 'required', undefined],
  ['/leads?tab=funnel', true, 'authenticated', 'required', '/terms?from=%2Fleads%3Ftab%3Dfunnel'],
  ['/', false, 'authenticated', 'error', '/terms?from=%2F'],
  ['/terms?from=%2F', false, 'authenticated', 'loading', undefined],
  ['/leads', false, 'authenticated', 'accepted', undefined],
] as const)('%s (login flow %s, %s, terms %s) redirects to %s', (location, isFlowActive, session, terms, target) => {
  expect(resolveRedirect(location, isFlowActive, session, terms)).toBe(target)
})

test.each([
  ['/billing?x=1#plans', '/billing?x=1#plans'],
  ['', '/'],
  ['/terms', '/'],
  ['leads', '/'],
  ['https://evil.test/login', '/'],
  ['//evil.test/login', '/'],
  ['/\\evil.test', '/'],
  ['/\t/evil.test', '/'],
  ['/.//evil.test', '/'],
])('accepting the terms with from=%j opens %s, never another site', (from, target) => {
  expect(resolveRedirect(`/terms?from=${encodeURIComponent(from)}`, false, 'authenticated', 'accepted')).toBe(target)
})

import { expect, test } from 'vitest'
import { routeFromHref } from './route_from_href'

test.each([
  [' /leads?tab=funnel ', '/leads?tab=funnel'],
  ['https://PANEL.example/listings/12/edit//', '/listings/12/edit'],
  ['http://panel.example:8080/billing?x=%20#credits', '/billing?x=%20'],
  ['https://panel.example', '/'],
  ['/guide?', '/guide'],
  ['///', '/'],
  ['', null],
  ['leads', null],
  ['/Leads', null],
  ['//evil.example/leads', null],
  ['https://panel.example.evil.example/leads', null],
  ['https://panel.example@evil.example/leads', null],
  ['mailto:a@panel.example', null],
  ['/login', null],
  ['/listings/new/x', null],
  ['/listings//edit', null],
])('the link %j leads to %j', (href, location) => {
  expect(routeFromHref(href, 'https://panel.example')).toBe(location)
})

test("a port counts only when the panel's address names one", () => {
  expect(routeFromHref('https://panel.example:8443/more', 'https://panel.example:8443')).toBe('/more')
  expect(routeFromHref('https://panel.example/more', 'https://panel.example:8443')).toBeNull()
})

import { expect, test } from 'vitest'
import { Entitlements } from '~/core/plan/entitlements'
import { routeFromHref } from '~/core/routing/route_from_href'
import { navLockOf } from './nav_lock'
import { moreSections, type PanelNavItem, searchSections } from './panel_navigation'

const items = moreSections().flatMap(group => group.items)

test('every row leads to a page that the app knows', () => {
  expect(items).toHaveLength(19)
  for (const { route } of items) expect(routeFromHref(route, 'https://panel.example')).toBe(route)
})

test.each([
  [' كارت ', ['/business-card']],
  ['ويديو', ['/video-library', '/listing-studio', '/reviews']],
  ['کیوآر', ['/business-card']],
  ['پست\u0633از', ['/post-studio']],
  ['پست\u200cساز', ['/post-studio']],
  ['فایلینگ', []],
])('the search for "%s" finds %j', (text, routes) => {
  expect(searchSections(text).flatMap(group => group.items.map(item => item.route))).toEqual(routes)
})

const locked = { allowed: false, reason: 'R', required_plan_name: 'X' }

test.each([
  ['/listings', null, null],
  ['/listings', { active: true, features: { crm: locked } }, null],
  ['/listings', { active: false }, { label: 'قفل', reason: expect.stringContaining('اشتراک فعال لازم است') }],
  ['/listings', { active: false, features: { crm: locked } }, { label: 'قفل', reason: 'R' }],
  ['/brand', { active: false }, null],
  ['/brand', { features: { brand_template: locked } }, { label: 'X', reason: 'R' }],
  ['/billing', { active: false }, null],
])('the row of %s, with the entitlements %j, has the lock %j', (route, reply, lock) => {
  const item = items.find(row => row.route === route) as PanelNavItem
  expect(navLockOf(item, reply && Entitlements.fromJson(reply))).toEqual(lock)
})

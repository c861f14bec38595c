import { expect, test } from 'vitest'
import { routeFromHref } from '~/core/routing/route_from_href'
import { guidePages } from './content/guide_pages'
import { quickStartSteps } from './content/quick_start_steps'
import { filterConcepts, filterFaq, filterGuidePages, groupGuidePages } from './panel_guide'

const found = (query: string) => [
  ...filterGuidePages(query).map(({ route }) => route),
  ...filterConcepts(query).map(({ title }) => title),
  ...filterFaq(query).map(({ question }) => question),
]
const PLANS = 'پلن‌ها چه تفاوتی دارند؟'
const TRIAL = ['دوره‌ی آزمایشی ۷ روزه', 'دوره‌ی آزمایشی ۷ روزه چه چیزهایی را شامل می‌شود؟']

test.each([
  ['پست ساز', ['/post-studio']],
  ['7', TRIAL],
  ['٧', TRIAL],
  ['كارت ويزيت', ['/business-card']],
  ['crm', [PLANS]],
  ['کلی شروع', ['/']],
  ['زولوان هیچ وقت', ['/account/security']],
])('the search for «%s» finds %j', (query, entries) => {
  expect(found(query)).toEqual(expect.arrayContaining(entries))
  expect(found(query).length).toBeLessThan(20)
})

test('a query of marks and blanks finds everything, and a route nothing', () => {
  expect(found(' \u200c\u200f\u064e\u0640')).toHaveLength(24 + 5 + 25)
  expect(found('/billing')).toEqual([])
})

test('a plan is found where it is named or needed, and groups follow their first page', () => {
  expect(found('اوج‌گیر')).toEqual(['/filing', '/ads', '/billing', PLANS, ...TRIAL])
  const groups = (query: string) =>
    groupGuidePages(filterGuidePages(query)).map(group => `${group.title} ${group.pages.length}`)
  expect(groups('اوج‌گیر')).toEqual(['املاک 1', 'بازاریابی 1', 'حساب 1'])
  expect(groups('')).toEqual(['شروع 2', 'حساب 6', 'محتوا 5', 'املاک 4', 'بازاریابی 4', 'حضور آنلاین 3'])
})

test('every link leads to a page of the app', () => {
  const links = [...guidePages.map(({ route }) => route), ...quickStartSteps.map(({ href }) => href)]
  expect(links.map(link => routeFromHref(link, 'https://panel.example'))).toEqual(links)
})

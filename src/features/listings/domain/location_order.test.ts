import { expect, test } from 'vitest'
import { CITIES, PROVINCES } from '../../../../server/seeds/locations'
import { capitalFirst } from './location_order'

test.each([
  ['خراسان  رضو\u064a', ['نیشابور', 'مشهد', 'سبزوار'], ['مشهد', 'نیشابور', 'سبزوار']],
  ['لرستان', ['بروجرد', 'خرم آباد'], ['خرم آباد', 'بروجرد']],
  ['کرمان', ['بم', 'کرمانشاه'], ['بم', 'کرمانشاه']],
  ['', ['بم', ''], ['بم', '']],
])('the cities of "%s", %j, are listed as %j', (province, names, ordered) => {
  const cities = names.map((name, id) => ({ id, name }))
  expect(capitalFirst(province, cities).map(({ name }) => name)).toEqual(ordered)
})

test('every province of the catalogue finds its capital', () => {
  for (const { id, name } of PROVINCES) {
    const cities = CITIES.filter(city => city.provinceId === id)
    expect(capitalFirst(name, cities.toReversed())[0]).toBe(cities[0])
  }
})

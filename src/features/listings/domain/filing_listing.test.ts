import { expect, test } from 'vitest'
import { toJalali } from '~/core/utils/jalali_calendar'
import { FilingListingSource, filingToListingValues } from './filing_listing'
import { ListingFilingAd, ListingFilingCity } from './listing_filing_models'
import { ListingForm } from './listing_form'

function imported(details: object | null, ad: object = {}, city: object = {}) {
  const source = FilingListingSource.fromAd(ListingFilingAd.fromJson({ ...ad, details }))
  return new ListingForm(filingToListingValues(source, ListingFilingCity.fromJson(city)))
}
const yearsSince = (year: number) => String(toJalali(new Date()).year - year)

test.each([
  ['mortgage', 'land', '', 'residential_rent', 'apartment'],
  ['sale', 'land', '', 'residential_sale', 'land_old'],
  ['sale', 'house', 'مغازه', 'residential_sale', 'villa'],
  ['rent', 'industrial', '', 'commercial_rent', 'industrial_agricultural_commercial'],
  ['sale', '', 'مغازه با زمین', 'commercial_sale', 'shop'],
  ['rent', '', 'واحد تجاری اداری', 'commercial_rent', 'office'],
  ['', '', 'خانه ویلایی', 'residential_sale', 'villa'],
])('a %s of "%s" titled "%s" is %s, %s', (transactionType, propertyType, title, category, property_type) => {
  expect(imported({ transactionType, propertyType }, { title }).fields).toMatchObject({ category, property_type })
})

test.each([
  [{ totalPrice: 12_345, currency: 'rial' }, { price: '1235' }],
  [
    { totalPrice: 12_345, monthlyRent: 5 },
    { price: '12345', monthly_rent: '' },
  ],
  [
    { totalPrice: 0, areaM2: 0, bedrooms: 0 },
    { price: '', area: '', rooms: '0' },
  ],
  [
    { transactionType: 'rent', deposit: 0, monthlyRent: 0, totalPrice: 9 },
    { price: '0', monthly_rent: '' },
  ],
  [
    { transactionType: 'rent', monthlyRent: 70, currency: 'rial', areaM2: 32.5 },
    { price: '', monthly_rent: '7', area: '33' },
  ],
  [{ phone: '+98 912 000 1234', contactStatus: 'available' }, { seller_phone: '09120001234' }],
  [{ phone: '09120001234', contactStatus: 'masked' }, { seller_phone: '' }],
  [{ phone: '02100001234', contactStatus: 'available' }, { seller_phone: '' }],
  [{ buildingAge: '۱۲ سال', constructionYear: '1380' }, { building_age: '12' }],
  [{ buildingAge: 'ساخت ۱۳۹۵' }, { building_age: yearsSince(1395) }],
  [{ buildingAge: 'نوساز', constructionYear: 'سال ۱۴۰۲' }, { building_age: yearsSince(1402) }],
  [{ constructionYear: '1999' }, { building_age: '0' }],
  [{ constructionYear: '۹۸' }, { building_age: '' }],
])('the details %j give %j', (details, fields) => {
  expect(imported(details).fields).toMatchObject(fields)
})

test('an ad without details is read from its own fields, and a city without its province is left out', () => {
  const ad = { transactionType: 'rent', description: 'متن', neighborhood: 'پونک' }
  expect(imported(null, ad, { provinceId: 0, locationCityId: 801 })).toEqual(
    new ListingForm({ fields: { category: 'residential_rent', description: 'متن', neighborhood: 'پونک' } }),
  )
})

test('each amenity is imported once, and denied or unknown ones are left out', () => {
  const amenities = ['انباری', 'پارکینگ : ۲ عدد', 'آسانسور: ندارد', 'بالکن:خیر', 'پارکینگ مهمان', 'استخر: دارد']
  expect(imported({ amenities }).amenities).toEqual(['storage', 'parking'])
})

const INTERIOR = {
  living: 'پذیرایی',
  kitchen: 'آشپزخانه',
  bedroom: 'اتاق خواب',
  bathroom: 'سرویس بهداشتی',
  hallway: 'راهرو و ورودی واحد',
  balcony: 'بالکن و تراس',
  storage: 'انباری',
  other_room: 'سایر فضاهای داخلی',
}

const OUTSIDE = {
  street: 'کوچه و خیابان',
  facade: 'نمای ساختمان',
  entrance: 'ورودی ساختمان',
  lobby: 'لابی',
  stairs: 'راه‌پله و آسانسور',
  parking: 'پارکینگ',
  yard: 'حیاط و فضای سبز',
  roof: 'پشت‌بام',
  shared_area: 'سایر مشاعات',
}

/** What a scene can show: the server's key and its Persian name, in the picker's order. */
export const tourSpaceLabels: ReadonlyMap<string, string> = new Map(Object.entries({ ...INTERIOR, ...OUTSIDE }))
export const tourInteriorLabels: ReadonlySet<string> = new Set(Object.keys(INTERIOR))

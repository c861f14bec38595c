/** The name of each transition, in the order in which the agent sees them. */
export const transitionNames = {
  fade: 'محو',
  dissolve: 'حل‌شدن',
  slideleft: 'کشو به چپ',
  slideright: 'کشو به راست',
  wipeleft: 'پاک‌کن چپ',
  wiperight: 'پاک‌کن راست',
  circleopen: 'دایره باز',
  circleclose: 'دایره بسته',
  radial: 'شعاعی',
  pixelize: 'پیکسلی',
  zoomin: 'زوم',
  smoothleft: 'نرم به چپ',
  slideup: 'کشو به بالا',
  slidedown: 'کشو به پایین',
  wipeup: 'پاک‌کن بالا',
  wipedown: 'پاک‌کن پایین',
  fadeblack: 'محو به سیاه',
  fadewhite: 'محو به سفید',
  horzopen: 'باز شدن افقی',
  horzclose: 'بسته شدن افقی',
  vertopen: 'باز شدن عمودی',
  vertclose: 'بسته شدن عمودی',
} as const

export type TransitionId = keyof typeof transitionNames
export const transitionIds = Object.keys(transitionNames) as readonly TransitionId[]

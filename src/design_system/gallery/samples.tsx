import { toPersianDigits } from '~/core/utils/number'

export const SAMPLE_TEXT = 'آپارتمان نوساز دوخوابه با نورگیری عالی، پارکینگ و انباری، در کوچه‌ای آرام و نزدیک مترو. '

const ROWS = Array.from({ length: 40 }, (_, index) => `محلهٔ ${toPersianDigits(index + 1)}`)

export function SampleRows() {
  return ROWS.map(row => (
    <p key={row} className="mx-5 border-b py-3">
      {row}
    </p>
  ))
}

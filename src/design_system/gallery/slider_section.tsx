import { useState } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZRangeSlider, ZSlider } from '../choices/z_slider'
import { ZSliderRow } from '../choices/z_slider_row'

const seconds = (value: number) => `${toPersianDigits(value.toFixed(1))} ثانیه`

export function Section() {
  const [value, setValue] = useState(3)
  const [span, setSpan] = useState<[number, number]>([2, 7])
  const range = { value, min: 0, max: 10 }
  const slider = { ...range, step: 1, semanticLabel: 'بلندی صدا', valueLabel: toPersianDigits(Math.round(value)) }
  return (
    <>
      <ZSlider {...slider} onChanged={setValue} />
      <ZSlider {...slider} />
      <ZSliderRow {...range} label="محو صدا" valueText={seconds(value)} onChanged={setValue} />
      <ZRangeSlider {...range} value={span} semanticLabel="زمان نمایش" format={seconds} onChanged={setSpan} />
    </>
  )
}

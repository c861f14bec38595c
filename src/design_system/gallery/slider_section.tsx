import { useState } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZSlider } from '../choices/z_slider'

export function Section() {
  const [value, setValue] = useState(3)
  const slider = { value, min: 0, max: 10, step: 1, semanticLabel: 'بلندی صدا', valueLabel: toPersianDigits(value) }
  return (
    <>
      <ZSlider {...slider} onChanged={setValue} />
      <ZSlider {...slider} />
    </>
  )
}

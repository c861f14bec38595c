import { useState } from 'react'
import { ZButton } from '../buttons/z_button'
import { ZAnimatedHeight } from '../motion/z_animated_height'

export function Section() {
  const [isLong, setIsLong] = useState(false)
  return (
    <>
      <ZAnimatedHeight contentKey={String(isLong)}>
        {'آپارتمان نوساز با نور عالی و دسترسی آسان. '.repeat(isLong ? 8 : 1)}
      </ZAnimatedHeight>
      <ZButton label="تغییر متن" variant="outline" onPressed={() => setIsLong(!isLong)} />
    </>
  )
}

import { useEffect, useState } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { lifecycle } from '~/platform/device/lifecycle'

/** Counts down to `resendAt`, and can be pressed from then on. */
export function ResendButton({ resendAt, onPressed }: { resendAt: number; onPressed: ZAction }) {
  const [now, setNow] = useState(Date.now)
  const waitS = Math.ceil((resendAt - now) / 1000)
  const isWaiting = waitS > 0
  useEffect(() => {
    if (!isWaiting) return
    const tick = () => setNow(Date.now())
    const timer = setInterval(tick, 1000)
    const stopListening = lifecycle.subscribe(tick)
    return () => {
      clearInterval(timer)
      stopListening()
    }
  }, [isWaiting])
  return (
    <ZTextButton
      label={isWaiting ? `ارسال دوباره تا ${toPersianDigits(waitS)} ثانیه` : 'ارسال دوباره کد'}
      onPressed={isWaiting ? null : onPressed}
      className="tabular-nums"
    />
  )
}

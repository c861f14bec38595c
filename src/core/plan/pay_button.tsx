import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { ZButton, type ZButtonProps } from '~/design_system/buttons/z_button'
import { lifecycle } from '~/platform/device/lifecycle'
import { usePage } from '~/platform/navigation/page'

const READ_MS = 800

interface PayButtonProps extends ZButtonProps {
  /** The credits that a press spends. Null while none does. */
  cost: number | null
}

/** Takes no press before its price could be read: a tap that was under way when the price came is no yes to it. */
export function PayButton({ cost, onPressed, ...button }: PayButtonProps) {
  const { visible } = usePage()
  const isForeground = useSyncExternalStore(lifecycle.subscribe, () => lifecycle.state === 'resumed')
  const shownCost = visible && isForeground && !button.loading ? cost : null
  const [readCost, setReadCost] = useState<number | null>(null)
  useLayoutEffect(() => {
    const timer = setTimeout(() => setReadCost(shownCost), READ_MS)
    return () => {
      clearTimeout(timer)
      setReadCost(null)
    }
  }, [shownCost])
  if (shownCost === null || shownCost === readCost) return <ZButton {...button} onPressed={onPressed} />
  // Busy, so that the Tab key does not pass it by.
  return <ZButton {...button} aria-busy onPressed={null} />
}

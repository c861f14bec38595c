import { useEffect, useRef } from 'react'
import { errorMessage } from '~/core/network/api_error'
import { cx } from '~/design_system/cx'
import { ZBadge } from '~/design_system/z_badge'
import type { ZIcon } from '~/design_system/z_icon'
import { display } from '~/platform/display'
import IconError from '~icons/ic/round-error-outline'

interface InfoBannerProps {
  text: string
  icon: ZIcon
  isDanger?: boolean
  className?: string
}

export function InfoBanner({ text, icon: Icon, isDanger = false, className }: InfoBannerProps) {
  const { background, foreground } = ZBadge.colors(isDanger ? 'danger' : 'neutral')
  return (
    <p className={cx('flex gap-2 rounded-md p-3 text-body-small', background, foreground, className)}>
      <Icon className="h-lh w-4.5" />
      <span className="min-w-0">{text}</span>
    </p>
  )
}

/** Comes into sight with each new failure: the card that it is about may lie many screens further down. */
export function ActionErrorBanner({ error }: { error: unknown }) {
  const banner = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (error)
      banner.current?.scrollIntoView({ block: 'nearest', behavior: display.reduceMotion() ? 'auto' : 'smooth' })
  }, [error])
  return (
    <div ref={banner} role="alert" className="mb-3 scroll-mt-3">
      <InfoBanner icon={IconError} text={errorMessage(error)} isDanger />
    </div>
  )
}

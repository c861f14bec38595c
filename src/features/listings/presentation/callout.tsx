import type { BadgeTone } from '~/core/statics/status_meta'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'

interface CalloutProps {
  text: string
  icon: ZIcon
  tone?: BadgeTone
  className?: string
}

/** A tinted notice. One of danger is read out when it appears. */
export function Callout({ text, icon: Icon, tone = 'neutral', className }: CalloutProps) {
  const { background, foreground } = ZBadge.colors(tone)
  return (
    <p
      role={tone === 'danger' ? 'alert' : undefined}
      className={cx('flex gap-2 rounded-md p-3 text-body-small', background, foreground, className)}
    >
      <Icon className="h-lh w-4.5" />
      <span className="min-w-0">{text}</span>
    </p>
  )
}

import type { BadgeTone } from '~/core/statics/status_meta'
import { cx } from '../cx'
import type { ZIcon } from '../z_icon'

const ACCENT = { background: 'bg-accent', foreground: 'text-accent-foreground' }

const TONES: Record<BadgeTone, Readonly<typeof ACCENT>> = {
  neutral: { background: 'bg-muted', foreground: 'text-muted-foreground' },
  brand: ACCENT,
  info: ACCENT,
  success: { background: 'bg-success-50 dark:bg-success-500/16', foreground: 'text-success-700 dark:text-success-500' },
  warning: { background: 'bg-warning-50 dark:bg-warning-500/16', foreground: 'text-warning-700 dark:text-warning-500' },
  danger: { background: 'bg-danger-50 dark:bg-danger-500/16', foreground: 'text-danger-700 dark:text-danger-500' },
}

export interface ZBadgeProps {
  label: string
  tone?: BadgeTone | undefined
  icon?: ZIcon | undefined
  tooltip?: string | undefined
  className?: string | undefined
  testId?: string | undefined
}

export function ZBadge({ label, tone = 'neutral', icon: Icon, tooltip, className, testId }: ZBadgeProps) {
  const { background, foreground } = TONES[tone]
  return (
    <span
      title={tooltip}
      data-testid={testId}
      className={cx(
        'inline-flex w-fit min-w-0 max-w-full items-center gap-1 rounded-full px-2 text-label-medium',
        background,
        foreground,
        className,
      )}
    >
      {Icon && <Icon className="size-3 shrink-0" />}
      <span className="truncate py-0.75">{label}</span>
    </span>
  )
}

/** Returns the classes of a tone, each for both themes. */
ZBadge.colors = (tone: BadgeTone) => TONES[tone]

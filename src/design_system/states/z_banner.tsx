import IconInfo from '~icons/ic/outline-info'
import IconClose from '~icons/ic/round-close'
import IconError from '~icons/ic/round-error-outline'
import { ZIconButton } from '../buttons/z_icon_button'
import type { ZAction } from '../buttons/z_pressable'
import { cx } from '../cx'

const TONES = {
  danger: { Icon: IconError, role: 'alert', border: 'border-destructive', text: 'text-destructive' },
  warning: { Icon: IconInfo, role: 'status', border: 'border-warning-500', text: 'text-warning-500' },
}

export type ZBannerTone = keyof typeof TONES

export interface ZBannerProps {
  message: string
  tone?: ZBannerTone | undefined
  onClose?: ZAction
  className?: string | undefined
  testId?: string | undefined
}

export function ZBanner({ message, tone = 'danger', onClose, className, testId }: ZBannerProps) {
  const { Icon, role, border, text } = TONES[tone]
  return (
    <div
      role={role}
      data-testid={testId}
      className={cx(
        'flex items-start rounded-md border bg-card py-3 ps-3 text-body-medium',
        onClose ? 'pe-1' : 'pe-4',
        border,
        className,
      )}
    >
      <Icon className={cx('me-2 mt-0.5', text)} />
      <p className="min-w-0 flex-1 whitespace-pre-line">{message}</p>
      {onClose && <ZIconButton icon={IconClose} tooltip="بستن پیام" haptic="none" onPressed={onClose} />}
    </div>
  )
}

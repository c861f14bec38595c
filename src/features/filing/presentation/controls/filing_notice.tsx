import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'
import { billingTone } from '~/features/billing/exports'

export function FilingNotice({ text, icon: Icon, className }: { text: string; icon: ZIcon; className?: string }) {
  const { background, foreground } = billingTone('warning')
  return (
    <p
      role="status"
      className={cx('flex gap-2 rounded-md px-3 py-2 text-body-small', background, foreground, className)}
    >
      <Icon className="h-lh w-4.5" />
      <span className="min-w-0">{text}</span>
    </p>
  )
}

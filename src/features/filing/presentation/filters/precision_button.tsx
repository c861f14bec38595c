import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useNavigator } from '~/platform/navigation/page'
import IconVerified from '~icons/ic/outline-verified'
import IconDropDown from '~icons/ic/round-arrow-drop-down'
import IconError from '~icons/ic/round-error-outline'
import { precisionLabel } from '../../domain/filing_precision'
import { showPrecisionSheet } from './precision_sheet'
import { usePrecision } from './use_precision'

export function FilingPrecisionButton() {
  const nav = useNavigator()
  const { shown, isBusy, hasFailed } = usePrecision()
  const text = `دقت: ${hasFailed ? 'نامشخص' : precisionLabel(shown)}`
  const Icon = hasFailed ? IconError : IconVerified
  return (
    <ZSkeleton enabled={isBusy} className="min-w-0">
      <ZPressable
        onTap={isBusy ? null : () => showPrecisionSheet(nav)}
        semanticLabel={`${text}، تغییر دقت فایل‌ها`}
        testId="filing-precision-button"
        className={cx(
          'flex min-h-12 max-w-full items-center rounded-md ps-2',
          hasFailed ? 'text-destructive' : 'text-muted-foreground',
        )}
      >
        <Icon className="me-1.5 size-4.5" />
        <span className={cx('truncate py-1 text-label-large', !hasFailed && 'text-foreground')}>{text}</span>
        <IconDropDown className="size-6" />
      </ZPressable>
    </ZSkeleton>
  )
}

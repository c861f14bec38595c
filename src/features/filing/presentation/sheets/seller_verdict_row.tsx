import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZTapTargetBox } from '~/design_system/buttons/z_tap_target_box'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import { type FilingAd, marksOf } from '../../domain/filing_models'
import { useAdActions } from '../state/use_ad'
import { OFFERED_VERDICTS, VERDICTS } from './verdicts'

export function SellerVerdictRow({ ad, className }: { ad: FilingAd; className?: string }) {
  const actions = useAdActions()
  return (
    <fieldset
      aria-label="نتیجهٔ تماس با آگهی‌دهنده"
      className={cx('flex min-w-0 flex-wrap items-center gap-x-2', className)}
    >
      <span className="text-muted-foreground">تماس گرفتید؟</span>
      {OFFERED_VERDICTS.map(verdict => {
        const { label, tone, icon: Icon } = VERDICTS[verdict]
        const { background, foreground } = ZBadge.colors(tone)
        const isSelected = marksOf(ad).sellerVerdict === verdict
        return (
          <ZPressable key={verdict} onTap={() => actions.setVerdict(ad, verdict)} aria-pressed={isSelected}>
            <ZTapTargetBox>
              <span
                className={cx(
                  'flex min-h-10 items-center gap-1 rounded-full border px-3 py-1 text-label-large transition-colors',
                  isSelected ? cx('border-current/50', background, foreground) : 'bg-card',
                )}
              >
                <Icon className="size-4" />
                {label}
              </span>
            </ZTapTargetBox>
          </ZPressable>
        )
      })}
    </fieldset>
  )
}

import { ZButton } from '~/design_system/buttons/z_button'
import { cx } from '~/design_system/cx'
import { ZFormBottomBar } from '~/design_system/page/z_form_page_scaffold'
import IconPublish from '~icons/ic/outline-event-available'
import IconShare from '~icons/ic/outline-share'
import IconForward from '~icons/ic/round-arrow-forward'
import { saveLabel } from '../../domain/post_form'
import type { StepProps } from './compose_section'
import { STEP_LABELS } from './composer_state'

interface ComposeBottomBarProps extends StepProps {
  onSave: () => void
}

export function ComposeBottomBar({ composer, media, state, isEditable, onSave }: ComposeBottomBarProps) {
  const { step, form, uploads, isSaving, isDownloading } = state
  const nextLabel = STEP_LABELS[step + 1]
  const label = state.isHalfSaved ? 'تلاش دوباره برای تأیید' : saveLabel(form, state.post)
  return (
    <ZFormBottomBar>
      {!nextLabel && (
        <ZButton
          label={isSaving ? 'در حال ذخیره…' : label}
          icon={IconPublish}
          size="lg"
          loading={isSaving}
          onPressed={isEditable && uploads.progress === null ? onSave : null}
          className="max-text-scale-130"
        />
      )}
      <div className="max-text-scale-130 flex flex-wrap-reverse gap-x-2">
        {step > 0 && (
          <ZButton
            label="مرحله قبل"
            variant="outline"
            onPressed={() => composer.goToStep(step - 1)}
            className="min-w-max! flex-1"
          />
        )}
        {nextLabel ? (
          <ZButton
            key="next"
            label={`ادامه: ${nextLabel}`}
            trailingIcon={IconForward}
            onPressed={() => composer.goToStep(step + 1)}
            className="min-w-max! flex-2"
          />
        ) : (
          <ZButton
            key="share"
            label={isDownloading ? 'در حال آماده‌سازی…' : 'دانلودِ پست'}
            icon={IconShare}
            wrap
            variant="outline"
            onPressed={form.media.length > 0 && !isDownloading ? media.share : null}
            className={cx('flex-1', !isDownloading && 'min-w-max!')}
          />
        )}
      </div>
    </ZFormBottomBar>
  )
}

import { ZChip } from '~/design_system/choices/z_chip'
import { ZSwitchRow } from '~/design_system/choices/z_switch'
import { ZCard } from '~/design_system/content/z_card'
import { ZStepHeader } from '~/design_system/content/z_step_header'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { useIsCramped } from '~/design_system/theme/use_is_cramped'
import { useStore } from '~/platform/state/store'
import IconFilm from '~icons/ic/outline-movie'
import { MAX_BACKGROUND_LENGTH, portraitFieldErrors } from '../domain/portrait_request'
import type { PortraitController } from './portrait_controller'

const PRESETS = ['دفتر املاک مدرن با نور طبیعی', 'نمای شهری لوکس در غروب', 'استودیوی روشن و مینیمال']

/** The background and the cover switch. */
export function PortraitOptions({ form, canEdit }: { form: PortraitController; canEdit: boolean }) {
  const background = useStore(form, state => state.background)
  const isOnCovers = useStore(form, state => state.useOnVideoCover)
  const showsErrors = useStore(form, state => state.showsErrors)
  const isCramped = useIsCramped()
  return (
    <>
      <ZCard>
        <ZStepHeader step={2} title="پس‌زمینه" className="mb-3" />
        <ZTextField
          kind="multiline"
          label="پس‌زمینه دلخواه"
          hint="مثلاً دفتر املاک مدرن با پنجره‌های بزرگ و نور طبیعی"
          value={background}
          onChanged={form.setBackground}
          maxLength={MAX_BACKGROUND_LENGTH}
          errorText={showsErrors ? portraitFieldErrors([], background).background : null}
          enabled={canEdit}
        />
        <p className="mt-3 text-label-medium text-muted-foreground">پیشنهادها</p>
        <div className="mt-2 flex flex-wrap gap-2">
          {PRESETS.map(preset => (
            <ZChip
              key={preset}
              label={preset}
              selected={background.trim() === preset}
              onSelected={canEdit ? () => form.setBackground(preset) : null}
              // Makes the chip's visible pill as high as a finger needs.
              className="*:*:min-h-12"
            />
          ))}
        </div>
      </ZCard>
      <ZCard padding="p-0">
        <ZSwitchRow
          leading={!isCramped && <IconFilm className="size-6 text-muted-foreground" />}
          title="استفاده روی کاور ویدیوها"
          subtitle={
            isOnCovers
              ? 'این پرتره روی کاور ویدیوهای پست‌ها قرار می‌گیرد.'
              : 'اگر خاموش باشد، این پرتره روی کاور ویدیوها قرار نمی‌گیرد.'
          }
          value={isOnCovers}
          onChanged={canEdit ? form.setCover : null}
          className="px-4 py-4!"
        />
      </ZCard>
    </>
  )
}

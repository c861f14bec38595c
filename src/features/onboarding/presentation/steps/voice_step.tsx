import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import IconCheck from '~icons/ic/round-check-circle'
import IconMic from '~icons/ic/round-mic-none'
import { AGENT_VOICES, type AgentVoice, VOICE_LABELS } from '../../domain/content_settings_doc'
import type { StepProps } from './step_props'

export function VoiceStep({ wizard, state }: StepProps) {
  return (
    <>
      <VoiceChoice value={state.voice} onChanged={voice => wizard.choose({ voice })} />
      <p className="mt-3 text-muted-foreground">
        این صدا روی همهٔ ویدیوهای شما خوانده می‌شود. ساختن ویدیو با «صدای خودتان» هنوز فعال نیست و بعداً اضافه می‌شود.
      </p>
    </>
  )
}

export function VoiceChoice({ value, onChanged }: { value: AgentVoice; onChanged: ZAction<[voice: AgentVoice]> }) {
  return (
    <div className="flex flex-col gap-3">
      {AGENT_VOICES.map(voice => {
        const isSelected = voice === value
        const Icon = isSelected ? IconCheck : IconMic
        return (
          <ZCard
            key={voice}
            onTap={onChanged && (() => onChanged(voice))}
            {...(onChanged && { 'aria-pressed': isSelected })}
            color={isSelected ? 'bg-accent' : undefined}
            borderColor={isSelected ? 'border-brand-300' : undefined}
            className={cx(
              'flex items-center gap-3 text-title-medium',
              isSelected ? 'text-accent-foreground' : !onChanged && 'text-muted-foreground',
            )}
          >
            <Icon className={cx('size-6', !isSelected && 'text-muted-foreground')} />
            {VOICE_LABELS[voice]}
          </ZCard>
        )
      })}
    </div>
  )
}

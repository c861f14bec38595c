import { useEffect, useRef } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZRemovableChip } from '~/design_system/choices/z_removable_chip'
import { ZTextField, type ZTextFieldElement } from '~/design_system/fields/z_text_field'
import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { citySuggestions, MAX_NEIGHBORHOODS, removeNeighborhood } from '../../domain/neighborhoods'
import { bindField, type StepProps } from './step_props'

export function LocationStep(props: StepProps) {
  const { wizard, state } = props
  const { city, neighborhoods } = state.values
  const hasRoom = neighborhoods.length < MAX_NEIGHBORHOODS
  const input = useRef<ZTextFieldElement>(null)

  // A new row of chips pushes the input down, behind the keyboard.
  useEffect(() => {
    const isTyping = document.activeElement === input.current
    if (isTyping && neighborhoods.length > 0) scrollIntoSight(input.current, { durationMs: 0 })
  }, [neighborhoods.length])

  function addAndKeepKeyboard() {
    wizard.addTypedNeighborhood()
    input.current?.focus()
  }

  return (
    <>
      <ZTextField {...bindField(props, 'city')} label="شهر" />
      <div className="mt-2 flex flex-wrap gap-x-2">
        {citySuggestions.map(name => (
          <ZChip
            key={name}
            label={name}
            selected={city.trim() === name}
            onSelected={() => wizard.edit({ city: name })}
          />
        ))}
      </div>
      <h3 className="mt-4 text-title-small">محله‌های هدف</h3>
      <div className="flex flex-wrap gap-x-2">
        {neighborhoods.map(({ name }) => (
          <ZRemovableChip
            key={name}
            label={name}
            semanticLabel={`حذف ${name}`}
            onRemove={() => wizard.edit({ neighborhoods: removeNeighborhood(neighborhoods, name) })}
          />
        ))}
      </div>
      <ZTextField
        ref={input}
        value={state.neighborhood}
        onChanged={neighborhood => wizard.choose({ neighborhood })}
        onSubmitted={wizard.addTypedNeighborhood}
        fieldName="neighborhoods"
        serverErrors={wizard.errors}
        hint="نام محله را بنویسید"
        supportingText={`همین محله‌ها محتوا را «هایپر-لوکال» می‌کنند. حداکثر ${toPersianDigits(MAX_NEIGHBORHOODS)} محله.`}
        enabled={hasRoom}
        trailing={
          <ZTextButton label="افزودن" onPressed={hasRoom ? addAndKeepKeyboard : null} className="min-h-12 px-3" />
        }
        className="mt-2"
      />
    </>
  )
}

import { errorMessage } from '~/core/network/api_error'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZSegmented, type ZSegmentedOption } from '~/design_system/choices/z_segmented'
import { ZCard } from '~/design_system/content/z_card'
import { ZToast } from '~/design_system/overlays/z_toast'
import { type ThemeMode, themeModeProvider } from '~/design_system/theme/theme_mode_controller'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconSystem from '~icons/ic/outline-brightness-auto'
import IconDark from '~icons/ic/outline-dark-mode'
import IconLight from '~icons/ic/outline-light-mode'
import { useStacksOptions } from './text_room'

const TITLE = 'ظاهر اپ'
const OPTIONS: ZSegmentedOption<ThemeMode>[] = [
  { value: 'system', label: 'سیستم', icon: IconSystem },
  { value: 'light', label: 'روشن', icon: IconLight },
  { value: 'dark', label: 'تیره', icon: IconDark },
]

export function AppearanceCard() {
  const container = useContainer()
  const mode = useProvider(themeModeProvider)
  const isStacked = useStacksOptions()

  function select(chosen: ThemeMode) {
    const stored = container.read(themeModeProvider.notifier).select(chosen)
    stored.catch(error => ZToast.error(errorMessage(error)))
  }

  return (
    <ZCard>
      <h2 className="mb-3 text-title-small">{TITLE}</h2>
      {isStacked ? (
        <div className="grid grid-cols-1 gap-2">
          {OPTIONS.map(({ value, label, icon }) => (
            <ZButton
              key={value}
              label={label}
              icon={icon}
              size="lg"
              variant={value === mode ? 'primary' : 'outline'}
              aria-pressed={value === mode}
              onPressed={() => select(value)}
            />
          ))}
        </div>
      ) : (
        <ZSegmented options={OPTIONS} value={mode} onChanged={select} semanticLabel={TITLE} />
      )}
    </ZCard>
  )
}

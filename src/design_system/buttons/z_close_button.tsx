import IconClose from '~icons/ic/round-close'
import { ZIconButton } from './z_icon_button'
import type { ZAction } from './z_pressable'

export function ZCloseButton({ onPressed }: { onPressed: ZAction }) {
  return <ZIconButton icon={IconClose} tooltip="بستن" iconClassName="size-6" haptic="none" onPressed={onPressed} />
}

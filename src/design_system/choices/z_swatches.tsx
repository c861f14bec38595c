import { ZPressable } from '../buttons/z_pressable'
import { cx } from '../cx'

export interface ZSwatchesProps {
  /** A colour without a name is spoken as its code. */
  colors: readonly { hex: string; name?: string }[]
  /** In any letter case; one that is not among `colors` marks none. */
  selected: string
  /** What the colour is for: spoken before each colour. */
  name: string
  /** Also for the selected one. */
  onPick: (hex: string) => void
  /** In place of the wrapping row. */
  className?: string | undefined
}

export function ZSwatches({ colors, selected, name, onPick, className = 'flex flex-wrap' }: ZSwatchesProps) {
  return (
    <div className={className}>
      {colors.map(({ hex, name: colorName = hex }) => {
        const isSelected = hex.toUpperCase() === selected.toUpperCase()
        return (
          <ZPressable
            key={hex}
            onTap={() => onPick(hex)}
            semanticLabel={`${name} ${colorName}`}
            aria-pressed={isSelected}
            className="z-icon-button grid"
          >
            <span
              style={{ backgroundColor: hex }}
              className={cx(
                'size-8 rounded-full transition-[border] duration-fast',
                isSelected ? 'border-3 border-ring' : 'border dark:border-gray-600',
              )}
            />
          </ZPressable>
        )
      })}
    </div>
  )
}

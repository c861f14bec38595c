import { cx } from '../cx'
import { ZSlider, type ZSliderProps } from './z_slider'

export interface ZSliderRowProps extends Omit<ZSliderProps, 'step' | 'semanticLabel' | 'valueLabel'> {
  label: string
  /** The value in words, such as "2 seconds" or "50 %". */
  valueText: string
  /** The number of steps from `min` to `max`. Without it the slider is continuous. */
  divisions?: number | undefined
  enabled?: boolean | undefined
}

/** A slider under its label and its value. */
export function ZSliderRow({ label, valueText, divisions, enabled = true, className, ...slider }: ZSliderRowProps) {
  const { min, max, onChanged } = slider
  return (
    <div className={cx('pt-2', className)}>
      <div aria-hidden className="flex items-baseline gap-2 text-body-medium">
        <span className="min-w-0 flex-1">{label}</span>
        <span className="text-muted-foreground">{valueText}</span>
      </div>
      <ZSlider
        {...slider}
        step={divisions && max > min ? (max - min) / divisions : undefined}
        onChanged={enabled ? onChanged : null}
        semanticLabel={label}
        valueLabel={valueText}
      />
    </div>
  )
}

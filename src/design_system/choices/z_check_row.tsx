import type { ReactNode } from 'react'
import IconCheck from '~icons/ic/round-check'
import { type ZAction, ZPressable } from '../buttons/z_pressable'
import { cx } from '../cx'

export interface ZCheckRowProps {
  title: string
  subtitle?: string | null | undefined
  /** For a number or an address: one line from left to right, cut at its end. */
  isSubtitleLtr?: boolean | undefined
  /** A small picture of what is ticked, or its icon. */
  leading?: ReactNode
  value: boolean
  onChanged?: ZAction<[value: boolean]>
  testId?: string | undefined
}

export function ZCheckRow(props: ZCheckRowProps) {
  const { title, subtitle, isSubtitleLtr = false, leading, value, onChanged } = props
  return (
    <ZPressable
      role="checkbox"
      aria-checked={value}
      onTap={onChanged && (() => onChanged(!value))}
      pressedScale={0.99}
      testId={props.testId}
      className="flex min-h-12 w-full items-center gap-3 rounded-md py-2 disabled:opacity-55"
    >
      <ZCheckMark value={value} />
      {leading}
      <span className="flex min-w-0 flex-1 flex-col items-start">
        <span className="max-w-full text-body-medium">{title}</span>
        {subtitle && (
          <span
            dir={isSubtitleLtr ? 'ltr' : undefined}
            className={cx('max-w-full text-body-small', isSubtitleLtr && 'truncate')}
          >
            {subtitle}
          </span>
        )}
      </span>
    </ZPressable>
  )
}

/** The round mark alone, for a card or a row that takes the tap itself. */
export function ZCheckMark({ value, size = 24 }: { value: boolean; size?: number | undefined }) {
  return (
    <span
      style={{ width: size, height: size }}
      className={cx(
        'grid shrink-0 place-items-center rounded-full border-[1.6px] text-primary-foreground transition-colors',
        value ? 'border-primary bg-primary' : 'border-input bg-card dark:border-gray-600',
      )}
    >
      <IconCheck className={cx('size-7/10 transition-[scale] duration-fast', !value && 'scale-0')} />
    </span>
  )
}

import { directionOf } from '~/core/utils/bidi'
import { cx } from '../cx'

interface ZWrittenLineProps {
  text: string
  as?: 'p' | 'span' | 'h2' | 'h3'
  /** The card that it stands on has a button of this name already. */
  isSaid?: boolean | undefined
  className?: string | undefined
}

/**
 * A name or a preview that somebody has written. It has its own direction, so that it is cut at its own end, and begins
 * on the page's side. Margins go around it: its own sides are those of its text.
 */
export function ZWrittenLine({ text, as: Tag = 'p', isSaid, className = '' }: ZWrittenLineProps) {
  const dir = directionOf(text)
  // The dots of a cut Latin paragraph stand beyond its right edge.
  const hasDotsOutside = dir === 'ltr' && className.includes('line-clamp')
  return (
    <Tag
      dir={dir}
      aria-hidden={isSaid || undefined}
      className={cx(
        '[text-align:-webkit-match-parent]',
        hasDotsOutside && 'wrap-anywhere overflow-x-visible! overflow-y-clip!',
        className,
      )}
    >
      {text}
    </Tag>
  )
}

import { useState } from 'react'
import { directionOf } from '~/core/utils/bidi'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZAnimatedHeight } from '~/design_system/motion/z_animated_height'
import IconCheck from '~icons/ic/round-check'
import type { LabelledLine } from '../../domain/filing_card'

/** A longer text gets the button that unfolds it. */
const SHORT_TEXT_LENGTH = 220

export function DetailRows({ rows }: { rows: readonly LabelledLine[] }) {
  return (
    <dl className="divide-y">
      {rows.map(([label, value]) => (
        <div key={label} className="flex gap-4 py-2.5">
          <dt className="shrink-0 text-muted-foreground">{label}</dt>
          <dd className="min-w-0 flex-1 text-end font-semibold">
            <span dir={directionOf(value)}>{value}</span>
          </dd>
        </div>
      ))}
    </dl>
  )
}

export function AmenityWrap({ amenities }: { amenities: readonly string[] }) {
  return (
    <ul className="flex flex-wrap gap-2">
      {[...new Set(amenities)].map(amenity => (
        <li
          key={amenity}
          className="flex min-w-0 items-center gap-1 rounded-xs bg-muted px-2.5 py-1.5 text-label-medium"
        >
          <IconCheck className="size-3.5 text-muted-foreground" />
          {amenity}
        </li>
      ))}
    </ul>
  )
}

export function ExpandableText({ text }: { text: string }) {
  const [isExpanded, setExpanded] = useState(false)
  const isLong = text.length > SHORT_TEXT_LENGTH
  return (
    <>
      <ZAnimatedHeight contentKey={String(isExpanded)}>
        <ZWrittenLine
          text={text}
          className={cx('whitespace-pre-line leading-[1.8]', isLong && !isExpanded && 'line-clamp-6')}
        />
      </ZAnimatedHeight>
      {isLong && (
        <ZTextButton
          label={isExpanded ? 'نمایش کمتر' : 'نمایش بیشتر'}
          aria-expanded={isExpanded}
          onPressed={() => setExpanded(!isExpanded)}
          className="-ms-1 -mb-2"
        />
      )}
    </>
  )
}

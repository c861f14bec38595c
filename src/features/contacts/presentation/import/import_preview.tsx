import { memo } from 'react'
import type { BadgeTone } from '~/core/statics/status_meta'
import { toPersianDigits } from '~/core/utils/number'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZSection } from '~/design_system/content/z_section'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZVirtualRows } from '~/design_system/page/z_virtual_rows'
import { ZNotice } from '~/design_system/states/z_notice'
import { contactHasName, contactTitle } from '../../domain/contact_models'
import { type ContactImportPreview, type ContactImportRow, validContacts } from '../../domain/import_models'
import { ContactPhoneText } from '../contact_ui'

const VALID = { label: 'معتبر', tone: 'success' } as const
const DUPLICATE = { label: 'تکراری', tone: 'warning' } as const
const INVALID = { label: 'نامعتبر', tone: 'danger' } as const

export function ImportPreview({ preview }: { preview: ContactImportPreview }) {
  return (
    <ZSection title="پیش‌نمایش ورود" variant="plain">
      <div className="grid grid-cols-4 gap-0.5">
        <Stat label="کل" tone="neutral" count={preview.total} />
        <Stat {...VALID} count={preview.valid} />
        <Stat {...DUPLICATE} count={preview.duplicates} />
        <Stat {...INVALID} count={preview.invalid} />
      </div>
      {validContacts(preview).length === 0 && (
        <ZNotice tone="warning" text="ردیف معتبری برای ورود نیست. فایل دیگری انتخاب کنید." />
      )}
      {preview.rows.length > 0 && (
        <ZCard padding="px-4 py-2">
          <ZVirtualRows items={preview.rows} rowHeight={70}>
            {(row, index) => <PreviewRow key={index} row={row} isFirst={index === 0} />}
          </ZVirtualRows>
        </ZCard>
      )}
    </ZSection>
  )
}

function Stat({ label, tone, count }: { label: string; tone: BadgeTone; count: number }) {
  const { background, foreground } = ZBadge.colors(tone)
  return (
    <div className={cx('rounded-md px-1 py-3 text-center', background, foreground)}>
      <ZShrinkToFit align="center" className="text-title-large">
        {toPersianDigits(count)}
      </ZShrinkToFit>
      <p className="truncate text-label-medium">{label}</p>
    </div>
  )
}

const PreviewRow = memo(function PreviewRow({ row, isFirst }: { row: ContactImportRow; isFirst: boolean }) {
  const { contact, status, reason } = row
  return (
    <div className={cx('flex items-center gap-3 py-3', !isFirst && 'border-t')}>
      <div className="min-w-0 flex-1">
        <ZWrittenLine
          text={contact ? contactTitle(contact) : `ردیف ${toPersianDigits(row.row)}`}
          className="truncate"
        />
        {contact?.phone && contactHasName(contact) && <ContactPhoneText phone={contact.phone} />}
        {reason && <p className="text-body-small">{reason}</p>}
      </div>
      <ZBadge {...(status === 'valid' ? VALID : status === 'duplicate' ? DUPLICATE : INVALID)} />
    </div>
  )
})

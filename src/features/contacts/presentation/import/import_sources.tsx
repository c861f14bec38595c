import { formatPhone, isolatedPhone } from '~/core/utils/mobile'
import { toPersianDigits } from '~/core/utils/number'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZCheckRow } from '~/design_system/choices/z_check_row'
import { ZCard } from '~/design_system/content/z_card'
import { ZSection } from '~/design_system/content/z_section'
import { cx } from '~/design_system/cx'
import { ZVirtualRows } from '~/design_system/page/z_virtual_rows'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import type { ZIcon } from '~/design_system/z_icon'
import IconContacts from '~icons/ic/outline-contacts'
import IconUploadFile from '~icons/ic/outline-upload-file'
import IconChevron from '~icons/ic/round-chevron-right'
import type { DeviceRow } from '../../domain/device_contacts'
import type { ImportController } from './import_controller'

export function Sources({ controller, isBusy }: { controller: ImportController; isBusy: boolean }) {
  return (
    <div className="grid grid-cols-1 gap-3">
      <ZNotice text="ابتدا منبع مخاطبان را انتخاب کنید. پیش از ذخیره، شماره‌های معتبر، تکراری و نامعتبر را می‌بینید." />
      <SourceCard
        icon={IconContacts}
        title="مخاطبان گوشی"
        body="دسترسی فقط همین حالا خواسته می‌شود؛ شماره‌های همراه معتبر جدا می‌شوند."
        onTap={isBusy ? null : () => controller.readPhoneBook()}
      />
      <SourceCard
        icon={IconUploadFile}
        title="انتخاب فایل CSV، Excel یا VCF"
        body="خروجی گوشی، Excel یا فایل کارت ویزیت (vCard)."
        onTap={isBusy ? null : () => controller.readFile()}
      />
    </div>
  )
}

function SourceCard({ icon: Icon, title, body, onTap }: { icon: ZIcon; title: string; body: string; onTap: ZAction }) {
  return (
    <ZCard onTap={onTap} className={cx('flex items-center gap-3', !onTap && 'opacity-55')}>
      <span className="grid size-12 shrink-0 place-items-center rounded-md bg-accent text-accent-foreground">
        <Icon className="size-6" />
      </span>
      <div className="min-w-0 flex-1">
        <p className="text-title-small">{title}</p>
        <p className="mt-0.5 text-body-small">{body}</p>
      </div>
      <IconChevron className="text-muted-foreground" />
    </ZCard>
  )
}

export const PREPARING = (
  <ZSkeleton>
    <ZCard>
      {[1, 2, 3, 4].map(number => (
        <ZCheckRow key={number} title="در حال آماده‌سازی مخاطبان" subtitle="۰۹۱۲ ۰۰۰ ۰۰۰۰" isSubtitleLtr value={false} />
      ))}
    </ZCard>
  </ZSkeleton>
)

interface DeviceRowsProps {
  controller: ImportController
  rows: readonly DeviceRow[]
  selection: ReadonlySet<string>
}

export function DeviceRows({ controller, rows, selection }: DeviceRowsProps) {
  const isFull = selection.size === rows.length
  return (
    <ZSection
      title={toPersianDigits(`${selection.size} از ${rows.length} انتخاب شد`)}
      padding="px-4 py-2"
      trailing={
        <ZTextButton
          label={isFull ? 'لغو همه' : 'انتخاب همه'}
          testId="device-toggle-all"
          onPressed={() => controller.selectAll(!isFull)}
        />
      }
    >
      <ZVirtualRows items={rows} rowHeight={60}>
        {({ name, phone }) => (
          <ZCheckRow
            key={phone}
            title={name || isolatedPhone(phone)}
            subtitle={name && formatPhone(phone)}
            isSubtitleLtr
            value={selection.has(phone)}
            onChanged={() => controller.toggle(phone)}
          />
        )}
      </ZVirtualRows>
    </ZSection>
  )
}

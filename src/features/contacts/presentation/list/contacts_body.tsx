import { memo } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { useListEntrance } from '~/design_system/motion/use_list_entrance'
import { ZVirtualRows } from '~/design_system/page/z_virtual_rows'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconContacts from '~icons/ic/outline-contacts'
import IconLock from '~icons/ic/outline-lock'
import IconPersonAdd from '~icons/ic/outline-person-add-alt'
import IconPremium from '~icons/ic/outline-workspace-premium'
import IconSearchOff from '~icons/ic/round-search-off'
import { isFiltered, NO_GROUPS } from '../../domain/contact_filter'
import { BLANK_CONTACT } from '../../domain/contact_models'
import type { ContactsProps } from './contact_actions'
import { ContactCard } from './contact_card'
import { contactsViewProvider } from './contacts_view'

const CARD_HEIGHT_PX = 100
const ENTERING_CARDS = 8
const SAMPLE = { ...BLANK_CONTACT, firstName: 'نام مخاطب', phone: '09120000000', notes: 'یادداشت کوتاه مخاطب' }

export const ContactsBody = memo(function ContactsBody(props: ContactsProps) {
  const { screen } = props
  const view = useProvider(contactsViewProvider)
  const entranceOf = useListEntrance(view.status === 'loaded', ENTERING_CARDS)
  switch (view.status) {
    case 'planFailed':
      return <ZErrorState error={view.error} onRetry={() => screen.reloadPlan()} />
    case 'failed':
      return <ZErrorState title="مخاطبان دریافت نشد" error={view.error} onRetry={() => screen.reload()} />
    case 'locked':
      return <Locked reason={view.reason} />
    case 'loading':
      return (
        <ZSkeleton testId="contacts-skeleton" className="grid grid-cols-1 gap-2 px-4 pb-6">
          {[1, 2, 3, 4, 5].map(number => (
            <ContactCard key={number} contact={SAMPLE} {...props} />
          ))}
        </ZSkeleton>
      )
  }
  const { items, total, filter, loadingMore } = view.page
  if (items.length === 0 && total === 0)
    return isFiltered(filter) ? <NothingFound {...props} /> : <NoContacts {...props} />
  return (
    <div className="pb-6">
      {view.error !== undefined && (
        <div className="px-4 pb-3">
          <ZRetryNotice title="مخاطبان دریافت نشد" error={view.error} onRetry={() => screen.reload()} />
        </div>
      )}
      <ZVirtualRows items={items} rowHeight={CARD_HEIGHT_PX}>
        {(contact, index) => (
          <div key={contact.id} {...entranceOf(index, ROW)}>
            <ContactCard contact={contact} {...props} />
          </div>
        )}
      </ZVirtualRows>
      {items.length < total && (
        <ShowMore count={total - items.length} isLoading={loadingMore} onTap={() => screen.more()} />
      )}
    </div>
  )
})

const ROW = 'px-4 pb-2'

function ShowMore({ count, isLoading, onTap }: { count: number; isLoading: boolean; onTap: () => void }) {
  return (
    // With scroll anchoring, the browser would keep this button in view and so skip the new contacts.
    <div className="px-4 pt-1 [overflow-anchor:none]">
      <ZButton
        label={`نمایش بیشتر (${toPersianDigits(count)} مخاطب دیگر)`}
        variant="outline"
        expand
        wrap
        loading={isLoading}
        onPressed={onTap}
      />
    </div>
  )
}

function NothingFound({ screen }: ContactsProps) {
  return (
    <ZEmptyState
      icon={IconSearchOff}
      title="مخاطبی مطابق جست‌وجو پیدا نشد"
      message="عبارت دیگری بنویسید یا فیلترها را بردارید."
      action={<ZButton label="پاک کردن فیلترها" variant="outline" onPressed={() => screen.clear(NO_GROUPS)} />}
    />
  )
}

function NoContacts({ actions }: ContactsProps) {
  return (
    <ZEmptyState
      icon={IconContacts}
      title="هنوز مخاطبی ندارید"
      message="مخاطب تازه بسازید یا مخاطبان گوشی و فایل Excel را یکجا وارد کنید."
      action={
        <div className="grid grid-cols-1 gap-1">
          <ZButton label="افزودن مخاطب" icon={IconPersonAdd} onPressed={() => actions.edit(BLANK_CONTACT)} />
          <ZButton label="ورود از گوشی یا فایل" variant="ghost" onPressed={() => actions.openImport()} />
        </div>
      }
    />
  )
}

function Locked({ reason }: { reason: string | null }) {
  const nav = useNavigator()
  return (
    <ZEmptyState
      icon={IconLock}
      title="مدیریت مخاطبان قفل است"
      message={reason ?? 'برای استفاده از مخاطبان، پلن دارای مدیریت مخاطبان را فعال کنید.'}
      action={<ZButton label="مشاهده و ارتقای پلن" icon={IconPremium} onPressed={() => nav.push('/billing')} />}
    />
  )
}

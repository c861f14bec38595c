import { memo } from 'react'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZCheckMark } from '~/design_system/choices/z_check_row'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZHoldTooltip } from '~/design_system/overlays/z_hold_tooltip'
import { useStore } from '~/platform/state/store'
import IconCall from '~icons/ic/round-call'
import IconMore from '~icons/ic/round-more-vert'
import { CRM_TAGS, categoryList } from '../../domain/contact_labels'
import { type Contact, contactHasName, displayName } from '../../domain/contact_models'
import { hasNotes, notesPreview } from '../../domain/contact_rules'
import { ContactAvatar, ContactPhoneText } from '../contact_ui'
import type { ContactsProps } from './contact_actions'
import { isSelected } from './selection'

const LAYER = 'col-start-1 row-start-1 grid transition-[scale]'

/** Watches only its own tick, so that ticking one card redraws no other. */
export const ContactCard = memo(function ContactCard({
  contact,
  screen,
  actions,
}: ContactsProps & { contact: Contact }) {
  const isTicked = useStore(screen, ({ selection }) => (selection ? isSelected(selection, contact.id) : undefined))
  const isBusy = useStore(screen, state => state.isBusy)
  const isSelecting = isTicked !== undefined
  const name = displayName(contact)
  const toggle = () => screen.toggle(contact.id)
  const onTap = isSelecting ? toggle : () => actions.openDetail(contact)

  return (
    <ZCard
      testId={`contact-card-${contact.id}`}
      onTap={onTap}
      onLongPress={isBusy ? null : toggle}
      {...(isSelecting ? { 'aria-pressed': isTicked } : { role: 'article', 'aria-label': name })}
      padding={cx('py-3 ps-3', isSelecting ? 'pe-3' : 'pe-1')}
      {...(isTicked && { color: 'bg-accent', borderColor: 'border-primary' })}
      className="flex items-center gap-3"
    >
      <span data-testid={isSelecting ? 'check' : 'avatar'} className="grid shrink-0 place-items-center">
        <span className={cx(LAYER, isSelecting && 'scale-0')}>
          <ContactAvatar contact={contact} size={44} />
        </span>
        <span className={cx(LAYER, !isSelecting && 'scale-0')}>
          {isSelecting && <ZCheckMark value={isTicked} size={28} />}
        </span>
      </span>
      <div className="min-w-0 flex-1">
        {contactHasName(contact) && (
          <ZWrittenLine text={name} isSaid={!isSelecting} className="truncate text-title-small" />
        )}
        <ContactPhoneText phone={contact.phone} {...(!contactHasName(contact) && { className: 'text-title-small' })} />
        <div className="mt-1 flex items-center gap-2">
          <ZBadge {...CRM_TAGS[contact.crmType]} className="max-w-3/5 shrink-0" />
          <Remarks contact={contact} onTap={onTap} />
        </div>
      </div>
      {!isSelecting && (
        <div className="flex shrink-0">
          <ZIconButton
            icon={IconCall}
            variant="accent"
            tooltip={`تماس با ${name}`}
            onPressed={() => actions.call(contact)}
          />
          <ZIconButton
            icon={IconMore}
            tooltip={`گزینه‌های ${name}`}
            className="w-10 text-muted-foreground"
            onPressed={() => actions.openContactMenu(contact)}
          />
        </div>
      )}
    </ZCard>
  )
})

function Remarks({ contact, onTap }: { contact: Contact; onTap: () => void }) {
  const { notes, propertyCategories } = contact
  const parts = [
    !contactHasName(contact) && 'بدون نام',
    categoryList(propertyCategories),
    hasNotes(notes) && notesPreview(notes),
  ].filter(Boolean)
  const line = <p className="truncate text-body-small">{parts.join(' · ')}</p>
  if (!hasNotes(notes)) return parts.length > 0 && <div className="min-w-0 flex-1">{line}</div>
  return (
    <ZHoldTooltip text={notes.trim()} onTap={onTap} className="min-w-0 flex-1">
      {line}
    </ZHoldTooltip>
  )
}

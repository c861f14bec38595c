import { memo } from 'react'
import { directionOf } from '~/core/utils/bidi'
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

/** It watches only its own tick, so a tick draws no other card. */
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
      <span className="grid shrink-0 place-items-center">
        <span className={cx(LAYER, isSelecting && 'scale-0')}>
          <ContactAvatar contact={contact} size={44} />
        </span>
        <span className={cx(LAYER, !isSelecting && 'scale-0')}>
          {isSelecting && <ZCheckMark value={isTicked} size={28} />}
        </span>
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex min-h-12 items-center">
          <div className="min-w-0 flex-1">
            {contactHasName(contact) && (
              <ZWrittenLine text={name} isSaid={!isSelecting} className="truncate text-title-small" />
            )}
            <ContactPhoneText
              phone={contact.phone}
              {...(!contactHasName(contact) && { className: 'text-title-small' })}
            />
          </div>
          {!isSelecting && (
            <>
              <ZIconButton
                icon={IconCall}
                variant="accent"
                tooltip={`تماس با ${name}`}
                onPressed={() => actions.call(contact)}
              />
              <ZIconButton
                icon={IconMore}
                tooltip={`گزینه‌های ${name}`}
                className="-ms-1 text-muted-foreground"
                onPressed={() => actions.openContactMenu(contact)}
              />
            </>
          )}
        </div>
        <div className={cx('flex flex-wrap items-center gap-x-2', !isSelecting && 'pe-2')}>
          <span className="flex max-w-full shrink-0">
            <ZBadge {...CRM_TAGS[contact.crmType]} />
          </span>
          <Remarks contact={contact} onTap={onTap} />
        </div>
      </div>
    </ZCard>
  )
})

function Remarks({ contact, onTap }: { contact: Contact; onTap: () => void }) {
  const { notes, propertyCategories } = contact
  const facts = [!contactHasName(contact) && 'بدون نام', categoryList(propertyCategories)]
  const note = hasNotes(notes) && notesPreview(notes)
  // A Latin note goes first: behind Persian words the line would be cut at the note's beginning.
  const isLatinFirst = note && directionOf(note) === 'ltr'
  const parts = (isLatinFirst ? [note, ...facts] : [...facts, note]).filter(Boolean)
  // With room for less than a word it goes under the tag.
  const place = 'min-w-0 flex-[1_1_2.5rem] text-start'
  const line = (
    <p dir={isLatinFirst ? 'ltr' : undefined} className="truncate text-body-small [text-align:-webkit-match-parent]">
      {parts.join(' · ')}
    </p>
  )
  if (!note) return parts.length > 0 && <div className={place}>{line}</div>
  return (
    <ZHoldTooltip text={notes.trim()} onTap={onTap} className={place}>
      {line}
    </ZHoldTooltip>
  )
}

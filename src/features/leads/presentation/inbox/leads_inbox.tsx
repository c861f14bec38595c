import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ChipRow } from '~/design_system/choices/chip_row'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconUnreadChat from '~icons/ic/outline-mark-chat-unread'
import IconBolt from '~icons/ic/round-bolt'
import IconLink from '~icons/ic/round-link'
import IconSearchOff from '~icons/ic/round-search-off'
import { conversationFilterProvider, conversationsProvider } from '../../data/conversations'
import type { ConversationFilter } from '../../data/leads_api'
import { INBOX_PLATFORMS, InboxConversation } from '../../domain/leads_models'
import { CardList } from '../parts/card_list'
import { LeadsToolbar, type TabProps } from '../parts/leads_ui'
import { MoreButton } from '../parts/more_button'
import { LeadsPlatformChip } from '../parts/platform_marks'
import { ConversationCard } from './conversation_card'

const SAMPLE = InboxConversation.fromJson({
  id: 'sample',
  platform: 'telegram',
  customer_name: 'نام مشتری',
  last_message: 'آخرین پیام مشتری در این گفتگو',
})

interface LeadsInboxProps extends TabProps {
  onOpen: (conversationId: string) => void
  onShowLink: () => void
}

export function LeadsInbox({ onRefresh, onOpen, onShowLink }: LeadsInboxProps) {
  const container = useContainer()
  const { platform, leadsOnly } = useProvider(conversationFilterProvider)
  const list = useProvider(conversationsProvider, state => state.value)
  const filter = (change: Partial<ConversationFilter>) =>
    container.read(conversationFilterProvider.notifier).set(change)

  const head = (
    <>
      <ChipRow className="-mx-4 px-4">
        <ZChip
          label="همه"
          selected={platform === null}
          onSelected={() => filter({ platform: null })}
          testId="platform-all"
        />
        {INBOX_PLATFORMS.map(name => (
          <LeadsPlatformChip
            key={name}
            platform={name}
            selected={name === platform}
            onTap={() => filter({ platform: name })}
            testId={`platform-${name}`}
          />
        ))}
      </ChipRow>
      <LeadsToolbar caption={list && `${toPersianDigits(list.total)} گفتگو`}>
        <ZChip
          label="فقط سرنخ‌ها"
          icon={IconBolt}
          selected={leadsOnly}
          onSelected={leadsOnly => filter({ leadsOnly })}
          testId="lead-only"
        />
      </LeadsToolbar>
    </>
  )

  const clearFilter = () => filter({ platform: null, leadsOnly: false })
  const empty =
    platform !== null || leadsOnly ? (
      <ZEmptyState
        icon={IconSearchOff}
        title="گفتگویی با این فیلتر نیست"
        message="فیلتر را بردارید تا همهٔ گفتگوها دیده شود."
        action={<ZButton label="پاک کردن فیلتر" variant="outline" onPressed={clearFilter} />}
      />
    ) : (
      <ZEmptyState
        icon={IconUnreadChat}
        title="هنوز پیامی نرسیده"
        message="لینک اختصاصی خود را با مشتری‌ها به اشتراک بگذارید تا پیام‌هایشان اینجا بیاید."
        action={<ZButton label="دریافت لینک ربات‌ها" icon={IconLink} onPressed={onShowLink} />}
      />
    )

  return (
    <CardList
      {...{ onRefresh, head, empty }}
      list={conversationsProvider}
      items={list?.items}
      failure={{ title: 'گفتگوها دریافت نشد', lead: 'به‌روزرسانی گفتگوها انجام نشد. ' }}
      footer={<MoreButton list={conversationsProvider} label="گفتگوهای بیشتر" testId="more-conversations" />}
      samples={[SAMPLE, SAMPLE, SAMPLE, SAMPLE]}
    >
      {conversation => <ConversationCard {...{ conversation, onOpen }} />}
    </CardList>
  )
}

import { actionableMessage } from '~/core/network/api_error'
import { openInBrowser } from '~/core/routing/open_in_browser'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZAvatar } from '~/design_system/content/z_avatar'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { useStore } from '~/platform/state/store'
import IconBack from '~icons/ic/round-arrow-back'
import IconBolt from '~icons/ic/round-bolt'
import IconOpen from '~icons/ic/round-open-in-new'
import { conversationTitle, profileLink } from '../../domain/conversation_rules'
import { RetryNotice, type TabProps } from '../parts/leads_ui'
import { PlatformTags } from '../parts/platform_marks'
import { threadOf } from '../state/leads_state'
import type { ReplyDraft } from '../state/reply_draft'
import { MessagesSkeleton } from './bubble'
import { Composer } from './composer'
import { MessageList } from './message_list'

interface LeadsThreadProps extends TabProps {
  conversationId: string
  draft: ReplyDraft
  onClose: () => void
}

export function LeadsThread(props: LeadsThreadProps) {
  return (
    <main className="flex h-full flex-col bg-surface-subtle pt-safe-0">
      <ThreadHeader {...props} />
      <ThreadBody {...props} />
      <Composer {...props} />
    </main>
  )
}

function ThreadHeader({ controller, conversationId, onClose }: LeadsThreadProps) {
  const selected = useStore(controller, state => threadOf(state, conversationId).selected)
  const link = selected && profileLink(selected)
  return (
    <header className="max-text-scale-150 flex min-h-16 shrink-0 items-center border-b px-1 py-1.5">
      <ZIconButton icon={IconBack} tooltip="بازگشت به گفتگوها" onPressed={onClose} />
      <ZAvatar name={selected?.customerName ?? ''} />
      <div className="min-w-0 flex-1 px-3">
        <h1 className="truncate text-title-medium">{selected ? conversationTitle(selected) : 'گفتگو'}</h1>
        {selected && (
          <div className="flex flex-wrap gap-1">
            <PlatformTags platforms={[selected.platform]} />
            {selected.isLead && <ZBadge label="سرنخ" tone="success" icon={IconBolt} />}
          </div>
        )}
      </div>
      {link && (
        <ZIconButton
          icon={IconOpen}
          tooltip="باز کردن در پیام‌رسان"
          variant="tonal"
          onPressed={() => openInBrowser(link)}
        />
      )}
    </header>
  )
}

const FAILURE = 'scroller min-h-0 flex-1'

function ThreadBody({ controller, conversationId, onRefresh }: LeadsThreadProps) {
  const { messages, selectError, messagesError, readError } = useStore(controller, state => {
    const { messages, selectError, messagesError, readError } = threadOf(state, conversationId)
    return { messages, selectError, messagesError, readError }
  })

  if (selectError !== undefined) {
    const reopen = () => {
      controller.close()
      void controller.open(conversationId)
    }
    return (
      <ZErrorState title="گفتگو باز نشد" error={actionableMessage(selectError)} onRetry={reopen} className={FAILURE} />
    )
  }
  return (
    <>
      <div className="flex flex-col gap-3 px-4 pt-3 empty:hidden">
        {messages && <RetryNotice error={messagesError} onRetry={onRefresh} />}
        <RetryNotice
          tone="warning"
          lead="خواندن گفتگو ثبت نشد. "
          error={readError}
          onRetry={() => controller.retryRead()}
        />
      </div>
      {messages ? (
        <MessageList messages={messages} onRefresh={() => controller.loadMessages()} />
      ) : messagesError === undefined ? (
        <MessagesSkeleton />
      ) : (
        <ZErrorState title="پیام‌ها دریافت نشد" error={messagesError} onRetry={onRefresh} className={FAILURE} />
      )}
    </>
  )
}

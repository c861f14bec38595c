import { aiToolCatalogProvider } from '~/core/ai_tools/ai_tools_api'
import { type AiTool, toolRefusal } from '~/core/ai_tools/ai_tools_models'
import { useWriteLock } from '~/core/plan/feature_lock'
import { PlanLockNotice } from '~/core/plan/plan_lock_notice'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconBlock from '~icons/ic/round-block'
import IconHourglass from '~icons/ic/round-hourglass-empty'

/** Why the form cannot be used, or not yet. */
export function PortraitNotices({ tool }: { tool: AiTool | undefined }) {
  const container = useContainer()
  const writeLock = useWriteLock()
  const { error, isLoading } = useProvider(aiToolCatalogProvider)
  const retry = () => container.invalidate(aiToolCatalogProvider)
  return (
    <>
      {writeLock && <PlanLockNotice text={writeLock} actionLabel="صورت‌حساب" />}
      {error !== undefined && <ZRetryNotice title="وضعیت ابزار دریافت نشد" error={error} onRetry={retry} />}
      {isLoading && (
        <ZSkeleton>
          <ZNotice icon={IconHourglass} text="در حال بررسی دسترسی به ابزار پرتره" />
        </ZSkeleton>
      )}
      {tool?.locked && (
        <PlanLockNotice text={toolRefusal(tool) ?? 'این ابزار در پلن شما نیست.'} actionLabel="ارتقای پلن" />
      )}
      {tool && !tool.locked && !tool.available && (
        <ZNotice tone="warning" icon={IconBlock} text={toolRefusal(tool) ?? 'این ابزار فعلاً در دسترس نیست.'} />
      )}
    </>
  )
}

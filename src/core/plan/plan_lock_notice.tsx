import { ZButton } from '~/design_system/buttons/z_button'
import { ZNotice } from '~/design_system/states/z_notice'
import { useNavigator } from '~/platform/navigation/page'
import IconLock from '~icons/ic/outline-lock'
import IconPremium from '~icons/ic/outline-workspace-premium'

interface PlanLockNoticeProps {
  text: string
  actionLabel: string
  isOutlined?: boolean
  testId?: string
}

/** Says what the plan or the subscription keeps from the agent, and leads to the billing page. */
export function PlanLockNotice({ text, actionLabel, ...look }: PlanLockNoticeProps) {
  const nav = useNavigator()
  const action = (
    <ZButton label={actionLabel} variant="ghost" icon={IconPremium} onPressed={() => nav.push('/billing')} />
  )
  return <ZNotice tone="warning" icon={IconLock} text={text} action={action} {...look} />
}

import { openRoute } from '~/core/routing/open_route'
import { ZCard } from '~/design_system/content/z_card'
import { useNavigator } from '~/platform/navigation/page'
import IconVerified from '~icons/ic/outline-verified'
import IconPremium from '~icons/ic/outline-workspace-premium'
import IconChevron from '~icons/ic/round-chevron-right'

/** Its ground is dark in both themes. */
export function PlanNoticeCard({ message }: { message: string }) {
  const nav = useNavigator()
  return (
    <ZCard
      color="bg-surface-strong"
      borderColor="border-transparent dark:border-brand-900"
      onTap={() => openRoute(nav, '/billing')}
      className="flex items-center gap-3 text-gray-0"
    >
      <IconPremium className="size-6 text-brand-300" />
      <p className="min-w-0 flex-1 text-title-small">{message}</p>
      <IconChevron />
    </ZCard>
  )
}

export function BrandAside() {
  return (
    <p className="flex items-center justify-center gap-1.5 rounded-lg border border-brand-100 bg-surface-brand px-2 py-3 text-center text-accent-foreground text-label-medium dark:border-brand-900">
      <IconVerified className="size-4" />
      <span className="text-balance">اولین ارائه دهنده رسمی خدمات تخصصی مشاورین املاک در کشور</span>
    </p>
  )
}

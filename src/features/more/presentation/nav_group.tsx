import { entitlementsProvider } from '~/core/plan/entitlements'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZListTile } from '~/design_system/content/z_list_tile'
import { ZToast } from '~/design_system/overlays/z_toast'
import { useIsBadgeBelow } from '~/design_system/theme/use_is_cramped'
import { UnreadCountPill } from '~/features/notifications/exports'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconLock from '~icons/ic/outline-lock'
import { type NavLock, navLockOf } from '../domain/nav_lock'
import type { PanelNavGroup, PanelNavItem } from '../domain/panel_navigation'

export function NavGroup({ group: { label, items } }: { group: PanelNavGroup }) {
  const isBadgeBelow = useIsBadgeBelow()
  return (
    <section>
      <h2 className="mb-2 px-1 text-label-large text-muted-foreground">{label}</h2>
      <ZCard padding="p-0">
        <ul>
          {items.map((item, index) => (
            <li key={item.route}>
              {index > 0 && <div className="ms-17 border-t" />}
              <NavRow item={item} isBadgeBelow={isBadgeBelow} />
            </li>
          ))}
        </ul>
      </ZCard>
    </section>
  )
}

function NavRow({ item, isBadgeBelow }: { item: PanelNavItem; isBadgeBelow: boolean }) {
  const nav = useNavigator()
  const lock = useProvider(entitlementsProvider, ({ value }) => navLockOf(item, value))
  return (
    <ZListTile
      icon={item.icon}
      title={item.label}
      subtitle={item.description}
      wraps
      trailing={trailingOf(item, lock)}
      trailingBelow={isBadgeBelow}
      enabled={!item.disabled}
      onTap={item.disabled ? null : () => void nav.push(item.route)}
      // A finger cannot hover over the badge's tooltip.
      onLongPress={lock && (() => ZToast.info(lock.reason, 'nav-lock'))}
    />
  )
}

function trailingOf({ badge, route }: PanelNavItem, lock: NavLock | null) {
  if (badge) return <ZBadge label={badge.replace(/[()]/g, '')} tone="warning" />
  if (lock) return <ZBadge label={lock.label} tone="warning" icon={IconLock} tooltip={lock.reason} />
  return route === '/notifications' ? <UnreadCountPill /> : null
}

import { entitlementsProvider } from '~/core/plan/entitlements'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZListTile } from '~/design_system/content/z_list_tile'
import { ZHoldTooltip } from '~/design_system/overlays/z_hold_tooltip'
import { useIsLargeText } from '~/design_system/theme/use_is_large_text'
import { UnreadCountPill } from '~/features/notifications/exports'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconLock from '~icons/ic/outline-lock'
import { type NavLock, navLockOf } from '../domain/nav_lock'
import type { PanelNavGroup, PanelNavItem } from '../domain/panel_navigation'

export function NavGroup({ group: { label, items } }: { group: PanelNavGroup }) {
  const isLargeText = useIsLargeText()
  return (
    <section>
      <h2 className="mb-2 px-1 text-label-large text-muted-foreground">{label}</h2>
      <ZCard padding="p-0">
        <ul>
          {items.map((item, index) => (
            <li key={item.route}>
              {index > 0 && <div className="ms-17 border-t" />}
              <NavRow item={item} isLargeText={isLargeText} />
            </li>
          ))}
        </ul>
      </ZCard>
    </section>
  )
}

function NavRow({ item, isLargeText }: { item: PanelNavItem; isLargeText: boolean }) {
  const nav = useNavigator()
  const lock = useProvider(entitlementsProvider, ({ value }) => navLockOf(item, value))
  const open = () => void nav.push(item.route)
  return (
    <ZListTile
      icon={item.icon}
      title={item.label}
      subtitle={item.description}
      wraps
      trailing={trailingOf(item, lock, open)}
      trailingBelow={isLargeText}
      enabled={!item.disabled}
      onTap={item.disabled ? null : open}
    />
  )
}

function trailingOf({ badge, route }: PanelNavItem, lock: NavLock | null, open: () => void) {
  if (badge) return <ZBadge label={badge.replace(/[()]/g, '')} tone="warning" />
  if (lock) {
    return (
      <ZHoldTooltip text={lock.reason} onTap={open}>
        <ZBadge label={lock.label} tone="warning" icon={IconLock} tooltip={lock.reason} />
      </ZHoldTooltip>
    )
  }
  return route === '/notifications' ? <UnreadCountPill /> : null
}

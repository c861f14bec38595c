import { openRoute } from '~/core/routing/open_route'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import type { ZIcon } from '~/design_system/z_icon'
import { useNavigator } from '~/platform/navigation/page'
import IconForward from '~icons/ic/round-arrow-forward'
import IconCheck from '~icons/ic/round-check'
import IconClose from '~icons/ic/round-close'
import IconNoMatch from '~icons/ic/round-search-off'

export const PROSE = 'text-muted-foreground leading-[1.7]'

export function GuideCheckLines({ texts }: { texts: readonly string[] }) {
  return (
    <ul className="flex flex-col gap-3 leading-[1.7]">
      {texts.map(text => (
        <li key={text} className="flex gap-2">
          <IconCheck className="h-lh w-4 text-success-700" />
          <span className="min-w-0 flex-1">{text}</span>
        </li>
      ))}
    </ul>
  )
}

export function GuideIconTile({ icon: Icon, testId }: { icon: ZIcon; testId: string }) {
  return (
    <span data-testid={testId} className="grid size-9 shrink-0 place-items-center rounded-[10px] bg-surface-brand">
      <Icon className="size-4.5 text-brand-600" />
    </span>
  )
}

interface GuideSectionTitleProps {
  icon: ZIcon
  title: string
  subtitle?: string
}

export function GuideSectionTitle({ icon: Icon, title, subtitle }: GuideSectionTitleProps) {
  return (
    <>
      <h2 className="flex items-center gap-2 text-title-small">
        <Icon className="text-brand-600" />
        {title}
      </h2>
      {subtitle && <p className="mt-1 text-body-small leading-[1.7]">{subtitle}</p>}
    </>
  )
}

export function GuideGoLink({ label, href }: { label: string; href: string }) {
  const nav = useNavigator()
  return (
    <ZPressable
      onTap={() => openRoute(nav, href)}
      haptic="selection"
      pressedScale={0.97}
      className="flex min-h-12 items-center gap-2 self-start rounded-md border px-4 py-2 text-label-large text-primary"
    >
      {label}
      <IconForward className="size-4.5" />
    </ZPressable>
  )
}

interface GuideEmptySearchProps {
  title?: string
  message: string
  icon?: ZIcon
  onClear: () => void
}

export function GuideEmptySearch({
  title = 'چیزی پیدا نشد',
  icon = IconNoMatch,
  message,
  onClear,
}: GuideEmptySearchProps) {
  const action = (
    <ZButton
      label="پاک‌کردن جست‌وجو"
      icon={IconClose}
      variant="outline"
      size="lg"
      testId="guide-empty-clear"
      onPressed={onClear}
    />
  )
  return <ZEmptyState {...{ title, icon, message, action }} />
}

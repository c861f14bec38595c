import { ZPressable } from '~/design_system/buttons/z_pressable'
import { showZDraggableSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import { useNavigator } from '~/platform/navigation/page'
import IconTip from '~icons/ic/outline-lightbulb'
import IconDown from '~icons/ic/round-keyboard-arrow-down'
import { TourGuideBody } from './tour_guide_body'

const TITLE = 'راهنمای ساخت تور مجازی'

export function showTourGuideSheet(nav: Navigator) {
  return showZDraggableSheet(nav, () => <TourGuideBody />, { title: TITLE, snapSizes: [0.6, 0.92], initialSize: 0.92 })
}

export function TourGuideCard() {
  const nav = useNavigator()
  return (
    <ZPressable
      onTap={() => showTourGuideSheet(nav)}
      testId="tour-guide-card"
      className="flex min-h-14 items-center gap-3 rounded-lg border bg-card px-3 py-2 text-start"
    >
      <IconTip className="size-5.5 text-accent-foreground" />
      <span className="flex min-w-0 flex-1 flex-col">
        <span className="text-title-small">{TITLE}</span>
        <span className="text-body-small">نکات، آموزش عکس‌گرفتن ۳۶۰ درجه و نمونهٔ تعاملی</span>
      </span>
      <IconDown className="size-5.5 text-muted-foreground" />
    </ZPressable>
  )
}

import type { ReactNode } from 'react'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import IconExpand from '~icons/ic/round-expand-more'

interface GuideAccordionProps {
  isOpen: boolean
  onToggle: () => void
  header: ReactNode
  testId: string
  children: ReactNode
}

export function GuideAccordion({ isOpen, onToggle, header, testId, children }: GuideAccordionProps) {
  return (
    <div data-testid={testId}>
      <ZPressable
        onTap={onToggle}
        aria-expanded={isOpen}
        haptic="selection"
        pressedScale={1}
        className="flex min-h-14 w-full items-center gap-3 px-4 py-3 text-start -outline-offset-2"
      >
        {header}
        <IconExpand className={cx('size-6 text-muted-foreground transition-transform', isOpen && 'rotate-180')} />
      </ZPressable>
      <ZCollapse open={isOpen} className="flex flex-col gap-3 px-4 pb-4">
        {children}
      </ZCollapse>
    </div>
  )
}

import type { ReactNode } from 'react'
import { ZolvaneLogo } from '~/design_system/brand/zolvane_logo'
import { ZCard } from '~/design_system/content/z_card'
import { hideKeyboardOnDrag } from '~/design_system/fields/hide_keyboard'
import { zEntrance } from '~/design_system/motion/z_entrance'

/** The logo above one card, in the middle of the page. */
export function LoginFrame({ children }: { children: ReactNode }) {
  return (
    <main
      onTouchMove={hideKeyboardOnDrag}
      className="scroller flex h-full flex-col bg-surface-subtle px-4 pt-safe-6 pb-safe-6"
    >
      <div className="m-auto flex w-full max-w-110 flex-col gap-6">
        <div role="img" aria-label="زولِوان" {...zEntrance(0, 'self-center rounded-lg px-3 py-2 dark:bg-gray-50')}>
          <ZolvaneLogo height={76} />
        </div>
        <ZCard radius="rounded-[28px]" padding="px-6 pt-8 pb-6" {...zEntrance(1)}>
          {children}
        </ZCard>
      </div>
    </main>
  )
}

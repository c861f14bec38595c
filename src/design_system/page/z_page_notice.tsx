import type { ReactNode } from 'react'

/**
 * Stands under a scroller, so that a notice which comes while she reads or presses moves nothing. Of several it shows the
 * first: two would fill a small phone.
 */
export function ZPageNotice({ children }: { children: ReactNode }) {
  return (
    <div className="max-text-scale-150 shrink-0 border-t *:rounded-none *:border-0 *:px-4 *:not-first:hidden empty:hidden">
      {children}
    </div>
  )
}

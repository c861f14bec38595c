import { useEffect, useRef } from 'react'
import { errorMessage } from '~/core/network/api_error'
import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { ZNotice } from '~/design_system/states/z_notice'
import IconError from '~icons/ic/round-error-outline'

/** Comes into sight with each new failure: the card that it is about may lie many screens further down. */
export function ActionErrorBanner({ error }: { error: unknown }) {
  const banner = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (error) scrollIntoSight(banner.current)
  }, [error])
  return (
    <div ref={banner} className="mb-3 scroll-mt-3">
      <ZNotice icon={IconError} text={errorMessage(error)} tone="danger" />
    </div>
  )
}

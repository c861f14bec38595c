import { memo } from 'react'
import { SwipeRow } from '~/design_system/gestures/swipe_row'
import { ZOpenContainer } from '~/design_system/motion/z_open_container'
import { useNavigator } from '~/platform/navigation/page'
import IconCall from '~icons/ic/round-call'
import IconDelete from '~icons/ic/round-delete-outline'
import { callablePhone } from '../../domain/filing_links'
import type { City } from '../../domain/filing_models'
import { neighborhoodLabel } from '../../domain/filing_rules'
import { FilingCardFace } from '../card/filing_card_face'
import { confirmHide } from '../controls/filing_confirm'
import { FilingDetailPage } from '../detail/filing_detail_page'
import { useAd, useAdActions } from '../state/use_ad'

const CALL = { threshold: 0.32, label: 'تماس', icon: IconCall, background: 'bg-success-500' }
const HIDE = { threshold: 0.4, label: 'حذف برای من', icon: IconDelete, background: 'bg-destructive' }

/** Reads its own ad from the feed, so that a change of an ad redraws only one card. */
export const FilingListItem = memo(function FilingListItem({
  adId,
  cities,
}: {
  adId: string
  cities: readonly City[]
}) {
  const nav = useNavigator()
  const actions = useAdActions()
  const ad = useAd(adId)
  if (!ad) return null
  return (
    <SwipeRow
      toLeft={callablePhone(ad.details) ? { ...CALL, act: () => actions.call(ad) } : null}
      toRight={{ ...HIDE, confirm: () => confirmHide(nav, ad), remove: () => actions.hide(ad) }}
      testId={`swipe-${adId}`}
    >
      <ZOpenContainer
        closedBuilder={open => (
          <FilingCardFace ad={ad} neighborhoodLabel={neighborhoodLabel(cities, ad)} onOpen={open} />
        )}
        openBuilder={close => <FilingDetailPage adId={adId} onClose={close} />}
      />
    </SwipeRow>
  )
})

import { ZBadge } from '~/design_system/content/z_badge'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import { useNavigator } from '~/platform/navigation/page'
import IconAddHome from '~icons/ic/outline-add-home'
import IconCall from '~icons/ic/outline-call'
import IconSms from '~icons/ic/outline-sms'
import IconNote from '~icons/ic/outline-sticky-note-2'
import IconCheck from '~icons/ic/round-check-circle'
import IconCheckOutline from '~icons/ic/round-check-circle-outline'
import IconDelete from '~icons/ic/round-delete-outline'
import IconOpen from '~icons/ic/round-open-in-new'
import IconStar from '~icons/ic/round-star'
import IconStarOutline from '~icons/ic/round-star-outline'
import { callablePhone, sourceLink } from '../../domain/filing_links'
import { marksOf } from '../../domain/filing_models'
import { ADD_TO_LISTINGS, openAddToListings } from '../add_to_listings'
import { favoriteLabel, reviewLabel } from '../card/mark_buttons'
import { confirmHide } from '../controls/filing_confirm'
import { useAd, useAdActions } from '../state/use_ad'
import { showNoteSheet } from './note_sheet'
import { SellerVerdictRow } from './seller_verdict_row'
import { AdTitle, SheetAction } from './sheet_parts'

export function showAdActionSheet(nav: Navigator, adId: string) {
  return showZSheet(nav, () => <ActionsBody adId={adId} />, { title: 'اقدام‌ها' })
}

function ActionsBody({ adId }: { adId: string }) {
  const nav = useNavigator()
  const actions = useAdActions()
  const ad = useAd(adId)
  if (!ad) return null
  const { note, favorite, reviewed } = marksOf(ad)
  const hide = async () => (await confirmHide(nav, ad)) && actions.hide(ad)
  return (
    <div className="pb-2">
      <AdTitle title={ad.title} />
      <SellerVerdictRow ad={ad} className="px-5 pb-2" />
      <hr className="mx-5 mb-1" />
      <SheetAction title={ADD_TO_LISTINGS} icon={IconAddHome} run={() => openAddToListings(nav, ad)} />
      {callablePhone(ad.details) && (
        <>
          <SheetAction title="تماس" icon={IconCall} run={() => actions.call(ad)} />
          <SheetAction title="پیامک" icon={IconSms} run={() => actions.sms(ad)} />
        </>
      )}
      {sourceLink(ad.source, ad.sourceUrl) && (
        <SheetAction title="مشاهدهٔ آگهی اصلی" icon={IconOpen} run={() => actions.openOriginal(ad)} />
      )}
      <SheetAction
        title={note ? 'ویرایش یادداشت' : 'افزودن یادداشت'}
        subtitle={note}
        icon={IconNote}
        run={() => showNoteSheet(nav, adId)}
      />
      <SheetAction
        title={favoriteLabel(favorite)}
        icon={favorite ? IconStar : IconStarOutline}
        run={() => actions.toggleFavorite(ad)}
      />
      <SheetAction
        title={reviewLabel(reviewed)}
        icon={reviewed ? IconCheck : IconCheckOutline}
        run={() => actions.toggleReviewed(ad)}
      />
      <hr className="mx-5 my-1" />
      <SheetAction
        title="حذف برای من"
        icon={IconDelete}
        iconColor="text-destructive"
        iconBackground={ZBadge.colors('danger').background}
        run={hide}
      />
    </div>
  )
}

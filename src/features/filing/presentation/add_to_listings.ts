import type { Navigator } from '~/platform/navigation/navigator'
import type { FilingAd } from '../domain/filing_models'

export const ADD_TO_LISTINGS = 'افزودن به فایل‌هایم'

/** Opens the listing editor, which imports the ad. */
export function openAddToListings(nav: Navigator, ad: FilingAd): void {
  void nav.push(`/listings/new?filingId=${encodeURIComponent(ad.id)}`)
}

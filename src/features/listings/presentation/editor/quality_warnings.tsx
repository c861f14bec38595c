import { AppRoutes } from '~/core/routing/app_routes'
import { toPersianDigits } from '~/core/utils/number'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZCard } from '~/design_system/content/z_card'
import { useNavigator } from '~/platform/navigation/page'
import { localizedListingNumber } from '../../domain/listing_number'
import { assessSimilarListings } from '../../domain/listing_quality'
import { listingDeal } from '../../domain/listing_vocabulary'
import { locationId } from './state/editor_locations'
import type { ListingEditorController } from './state/listing_editor_controller'
import { useEditorValue } from './use_editor'

const MAX_LINKS = 5

export function QualityWarnings() {
  const nav = useNavigator()
  const { duplicates, hasOddPrice } = useEditorValue(warningsOf)
  return (
    <>
      {duplicates.length > 0 && (
        <ZCard className="grid grid-cols-1 gap-1 shadow-thumb">
          <p>{`${toPersianDigits(duplicates.length)} فایل با همین کد رهگیری وجود دارد؛ پیش از ثبت بررسی کنید.`}</p>
          {duplicates.slice(0, MAX_LINKS).map(({ id, title }) => (
            <ZTextButton
              key={id}
              label={title}
              className="-mx-1 *:text-start"
              onPressed={() => nav.push(AppRoutes.listingEdit(id))}
            />
          ))}
        </ZCard>
      )}
      {hasOddPrice && <p>قیمت هر متر با فایل‌های مشابه تفاوت زیادی دارد؛ مبلغ را بررسی کنید.</p>}
    </>
  )
}

function warningsOf({ form, listingId, similar }: ListingEditorController) {
  const { tracking_code: trackingCode, neighborhood, category, price, area } = form.fields
  const probe = {
    id: listingId ?? '',
    trackingCode,
    neighborhood,
    category,
    cityId: locationId(form, 'city_id'),
    price: localizedListingNumber(price),
    area: localizedListingNumber(area),
  }
  const { duplicates, priceOutlier } = assessSimilarListings(probe, similar.found)
  return { duplicates, hasOddPrice: priceOutlier && listingDeal(category) !== 'rent' }
}

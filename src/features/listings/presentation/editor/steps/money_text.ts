import { formatPrice } from '~/core/utils/number'
import { localizedListingNumber } from '../../../domain/listing_number'

/** Returns a typed amount with separators and its unit, or null if the text is empty or no number. */
export function moneyText(typed: string): string | null {
  const amount = localizedListingNumber(typed)
  return typed !== '' && Number.isFinite(amount) ? `${formatPrice(amount)} تومان` : null
}

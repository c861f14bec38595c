import { formatPrice } from '~/core/utils/number'
import { localizedListingNumber } from '../../../domain/listing_number'

/** A typed amount, grouped and with its unit; null for an empty or unreadable text. */
export function moneyText(typed: string): string | null {
  const amount = localizedListingNumber(typed)
  return typed !== '' && Number.isFinite(amount) ? `${formatPrice(amount)} تومان` : null
}

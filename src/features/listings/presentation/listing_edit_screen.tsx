import { usePage } from '~/platform/navigation/page'
import { ListingEditor } from './editor/listing_editor'

export function ListingEditScreen() {
  return <ListingEditor listingId={usePage().params.id} />
}

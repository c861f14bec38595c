import { usePage } from '~/platform/navigation/page'
import { ListingEditor } from './editor/listing_editor'

export function ListingNewScreen() {
  return <ListingEditor filingId={usePage().query.get('filingId') ?? undefined} />
}

import { usePage } from '~/platform/navigation/page'
import { ListingEditor } from './editor/listing_editor'

export function ListingDraftScreen() {
  return <ListingEditor draftId={usePage().params.id} />
}

import { ZListTile } from '~/design_system/content/z_list_tile'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import IconCamera from '~icons/ic/outline-photo-camera'
import IconGallery from '~icons/ic/outline-photo-library'
import type { MediaSource } from './media_rules'

export function showMediaSourceSheet(nav: Navigator, title: string) {
  return showZSheet<MediaSource>(
    nav,
    close => (
      <div className="px-1 pb-3">
        <ZListTile title="دوربین" icon={IconCamera} showChevron={false} onTap={() => close('camera')} />
        <ZListTile title="گالری" icon={IconGallery} showChevron={false} onTap={() => close('gallery')} />
      </div>
    ),
    { title },
  )
}

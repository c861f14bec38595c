import { ZButton } from '~/design_system/buttons/z_button'
import { useLayerTitle } from '~/design_system/overlays/modal_layer'
import { showZDialog, ZDialogSurface } from '~/design_system/overlays/z_dialog'
import type { Navigator } from '~/platform/navigation/navigator'
import { VideoPreview } from './video_preview'

/** Shows the video at a full address in a dialog. */
export function showVideoDialog(nav: Navigator, url: string) {
  return showZDialog(nav, close => <VideoDialog url={url} onClose={() => close()} />)
}

function VideoDialog({ url, onClose }: { url: string; onClose: () => void }) {
  return (
    <ZDialogSurface>
      <h2 id={useLayerTitle()} className="px-4 pt-5 pb-3 text-title-large">
        پیش‌نمایش ویدیو
      </h2>
      <VideoPreview url={url} isCompact errorTitle="ویدیو پخش نشد" />
      <div className="px-4 pb-2 text-end">
        <ZButton label="بستن" variant="ghost" onPressed={onClose} />
      </div>
    </ZDialogSurface>
  )
}

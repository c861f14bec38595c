import { portraitGalleryProvider } from '~/core/ai_tools/ai_tools_api'
import { appEnvProvider } from '~/core/config/app_env'
import { mediaPreviewUrl } from '~/core/media/media_preview_url'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { showZDraggableSheet } from '~/design_system/overlays/z_sheet'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import type { Navigator } from '~/platform/navigation/navigator'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconAccount from '~icons/ic/outline-account-circle'
import IconPhotoLibrary from '~icons/ic/outline-photo-library'
import { EditorSectionLabel, EditorSheetBody } from '../kit/sheet_parts'

const GRID = 'grid grid-cols-3 gap-2'

/** `url` is as the server gave it. */
export type PortraitChoice = { fromGallery: true; url: null } | { fromGallery: false; url: string }

export function showPortraitPicker(nav: Navigator) {
  return showZDraggableSheet<PortraitChoice>(
    nav,
    close => (
      <EditorSheetBody>
        <p className="mb-3 text-muted-foreground">پرتره در گوشهٔ پایین ویدیو، داخل دایره نشان داده می‌شود.</p>
        <ZButton
          label="انتخاب تصویر از گالری"
          variant="outline"
          icon={IconPhotoLibrary}
          wrap
          onPressed={() => close({ fromGallery: true, url: null })}
        />
        <EditorSectionLabel text="یا از پرتره‌های ذخیره‌شده انتخاب کنید" />
        <PortraitGrid onPick={url => close({ fromGallery: false, url })} />
      </EditorSheetBody>
    ),
    { title: 'پرترهٔ ویدیو', snapSizes: [0.6, 0.92] },
  )
}

function PortraitGrid({ onPick }: { onPick: (url: string) => void }) {
  const container = useContainer()
  const { apiBaseUrl } = useProvider(appEnvProvider)
  const { value, error, isLoading } = useProvider(portraitGalleryProvider)
  if (error !== undefined && !isLoading) {
    const retry = () => container.invalidate(portraitGalleryProvider)
    return <ZErrorState title="دریافت پرتره‌ها انجام نشد" error={error} onRetry={retry} />
  }
  if (value === undefined) {
    return (
      <ZSkeleton className={GRID}>
        {Array.from({ length: 6 }, (_, index) => (
          <div key={index} className="aspect-square rounded-md bg-muted" />
        ))}
      </ZSkeleton>
    )
  }
  const portraits = value.filter(({ outputUrl }) => mediaPreviewUrl(outputUrl, apiBaseUrl))
  if (portraits.length === 0) {
    return (
      <ZEmptyState
        icon={IconAccount}
        title="هنوز پرتره‌ای ندارید"
        message="از بخش «پرتره با هوش مصنوعی» یکی بسازید یا تصویری از گالری انتخاب کنید."
      />
    )
  }
  return (
    <div className={GRID}>
      {portraits.map(({ id, outputUrl, background }) => (
        <ZPressable
          key={id}
          semanticLabel={`انتخاب پرتره ${background ?? ''}`}
          haptic="light"
          onTap={() => onPick(outputUrl)}
          className="rounded-md"
        >
          <ZNetworkImage
            url={mediaPreviewUrl(outputUrl, apiBaseUrl)}
            className="aspect-square rounded-md [&_img]:object-top"
          />
        </ZPressable>
      ))}
    </div>
  )
}

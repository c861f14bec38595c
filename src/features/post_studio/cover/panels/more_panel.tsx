import { ZButton } from '~/design_system/buttons/z_button'
import { useNavigator } from '~/platform/navigation/page'
import { useStore } from '~/platform/state/store'
import IconDownload from '~icons/ic/round-download'
import type { StudioProps } from '../studio/cover_controller'
import { canSave, SAVE_LABELS } from '../studio/cover_state'

export function MorePanel({ studio }: StudioProps) {
  const nav = useNavigator()
  const isSavable = useStore(studio, canSave)
  return (
    <>
      <ZButton
        label="ذخیره روی دستگاه"
        icon={IconDownload}
        variant="outline"
        expand
        testId="cover-share"
        onPressed={isSavable ? () => studio.saveToDevice(nav) : null}
      />
      <p className="mt-3 text-body-small">
        {`کاور را می‌توانید فقط روی دستگاه ذخیره یا برای دیگران بفرستید، یا با «${SAVE_LABELS[studio.state.mode]}» همین‌جا به پست اضافه کنید.`}
      </p>
    </>
  )
}

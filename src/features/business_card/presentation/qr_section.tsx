import { errorMessage } from '~/core/network/api_error'
import { shareFiles } from '~/core/share/share_files'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZSection } from '~/design_system/content/z_section'
import { ZToast } from '~/design_system/overlays/z_toast'
import { ZLoadFailure } from '~/design_system/states/z_load_failure'
import { share } from '~/platform/device/share'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconShare from '~icons/ic/outline-share'
import IconDownload from '~icons/ic/round-download'
import { cardQrProvider } from '../data/card_qr_provider'

export function QrSection() {
  const nav = useNavigator()
  const { value: qr, error } = useProvider(cardQrProvider)

  const send = (file: File) => shareFiles(nav, { files: [file] }).catch(error => ZToast.error(errorMessage(error)))
  function save(file: File) {
    share.save(file)
    ZToast.success('فایل در دانلودها ذخیره شد.')
  }

  if (error !== undefined) return <ZLoadFailure title="کیوآر دریافت نشد" provider={cardQrProvider} />
  return (
    <ZSection
      title="کیوآر شما"
      subtitle="مشتری آن را با دوربین گوشی اسکن می‌کند و صفحهٔ عمومی شما را می‌بیند."
      variant="boxed"
    >
      <div className="mx-auto size-52 max-w-full overflow-hidden rounded-md bg-muted">
        {qr && <img src={qr.url} alt="کیوآر صفحهٔ عمومی شما" className="size-full bg-gray-0 object-contain" />}
      </div>
      <div className="mt-3 flex flex-wrap gap-x-2 gap-y-1 *:grow">
        <ZButton label="ذخیرهٔ کیوآر" icon={IconDownload} onPressed={qr && (() => save(qr.file))} />
        <ZButton label="فرستادن کیوآر" icon={IconShare} variant="outline" onPressed={qr && (() => send(qr.file))} />
      </div>
    </ZSection>
  )
}

import { callMobileHref } from '~/core/utils/mobile'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZToast } from '~/design_system/overlays/z_toast'
import { launcher } from '~/platform/device/launcher'
import IconCall from '~icons/ic/outline-call'
import IconPerson from '~icons/ic/outline-person'
import IconShow from '~icons/ic/outline-visibility'
import IconHide from '~icons/ic/outline-visibility-off'
import { formatSellerPhone } from '../../domain/seller_phone'

interface SellerPhoneRowProps {
  phone: string
  isRevealed: boolean
  onToggle: () => void
}

export function SellerPhoneRow({ phone, isRevealed, onToggle }: SellerPhoneRowProps) {
  return (
    <div className="flex items-center rounded-md border py-1 ps-3 pe-1">
      <IconPerson className="text-muted-foreground" />
      <p className="min-w-0 flex-1 py-1 ps-2 text-title-small">
        <span className="block text-label-small">شماره فروشنده</span>
        <span dir="ltr">{formatSellerPhone(phone, isRevealed)}</span>
      </p>
      <ZIconButton
        icon={isRevealed ? IconHide : IconShow}
        tooltip={isRevealed ? 'پنهان کردن شماره' : 'نمایش شماره'}
        onPressed={onToggle}
        className="text-muted-foreground"
      />
      <ZIconButton icon={IconCall} tooltip="تماس با فروشنده" variant="tonal" onPressed={() => callSeller(phone)} />
    </div>
  )
}

function callSeller(phone: string) {
  const link = callMobileHref(phone)
  if (link === null) ZToast.error('شمارهٔ فروشنده معتبر نیست.')
  else if (!launcher.open(link)) ZToast.error('برنامهٔ تماس گوشی باز نشد.')
}

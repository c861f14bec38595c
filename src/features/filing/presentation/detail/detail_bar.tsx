import { ZButton } from '~/design_system/buttons/z_button'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { useNavigator } from '~/platform/navigation/page'
import IconAddHome from '~icons/ic/outline-add-home'
import IconSms from '~icons/ic/outline-sms'
import IconAdd from '~icons/ic/round-add'
import IconCall from '~icons/ic/round-call'
import { callablePhone } from '../../domain/filing_links'
import type { FilingAd } from '../../domain/filing_models'
import { ADD_TO_LISTINGS, openAddToListings } from '../add_to_listings'
import { useAdActions } from '../state/use_ad'

export function DetailBar({ ad }: { ad: FilingAd }) {
  const nav = useNavigator()
  const actions = useAdActions()
  const add = () => openAddToListings(nav, ad)
  return (
    <div className="flex shrink-0 items-center gap-2 border-t bg-card px-4 pt-2 pb-safe-2">
      {callablePhone(ad.details) ? (
        <>
          <ZButton label="تماس" icon={IconCall} onPressed={() => actions.call(ad)} className="flex-auto" />
          <ZButton label="پیامک" icon={IconSms} variant="outline" onPressed={() => actions.sms(ad)} />
          <ZIconButton icon={IconAddHome} tooltip={ADD_TO_LISTINGS} variant="tonal" square onPressed={add} />
        </>
      ) : (
        <ZButton label={ADD_TO_LISTINGS} icon={IconAdd} expand onPressed={add} />
      )}
    </div>
  )
}

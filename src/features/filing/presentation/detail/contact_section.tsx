import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZSection } from '~/design_system/content/z_section'
import IconCall from '~icons/ic/outline-call'
import IconNoPhone from '~icons/ic/outline-phone-disabled'
import { callablePhone, sourceLink } from '../../domain/filing_links'
import type { FilingAd } from '../../domain/filing_models'
import { SellerVerdictRow } from '../sheets/seller_verdict_row'
import { useAdActions } from '../state/use_ad'

export function ContactSection({ ad }: { ad: FilingAd }) {
  const phone = callablePhone(ad.details)
  return (
    <ZSection title="تماس با آگهی‌دهنده" padding="px-4">
      {phone && <SellerPhoneRow phone={phone} />}
      {ad.details?.contactStatus === 'masked' && <MaskedContactNotice ad={ad} />}
      <SellerVerdictRow ad={ad} className="py-2.5" />
    </ZSection>
  )
}

function SellerPhoneRow({ phone }: { phone: string }) {
  return (
    <div className="flex items-center gap-3 border-b py-4">
      <span className="grid size-10 shrink-0 place-items-center rounded-md bg-accent text-accent-foreground">
        <IconCall />
      </span>
      <div className="min-w-0">
        <p className="text-body-small">شماره تماس</p>
        <bdi dir="ltr" className="select-all font-bold text-title-medium">
          {phone}
        </bdi>
      </div>
    </div>
  )
}

function MaskedContactNotice({ ad }: { ad: FilingAd }) {
  const actions = useAdActions()
  return (
    <div className="flex flex-col border-b py-4">
      <p className="flex gap-2 text-body-small">
        <IconNoPhone className="h-lh w-4.5" />
        منبع شمارهٔ کامل را نمی‌دهد؛ برای تماس آگهی اصلی را باز کنید.
      </p>
      {sourceLink(ad.source, ad.sourceUrl) && (
        <ZTextButton label="باز کردن آگهی اصلی" onPressed={() => actions.openOriginal(ad)} className="-mb-2 self-end" />
      )}
    </div>
  )
}

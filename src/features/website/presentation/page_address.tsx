import { appEnvProvider } from '~/core/config/app_env'
import { openInBrowser } from '~/core/routing/open_in_browser'
import { copyLink, shareLink } from '~/core/share/link_actions'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZAddress } from '~/design_system/content/z_address'
import { useProvider } from '~/platform/providers/react'
import IconShare from '~icons/ic/outline-share'
import IconCopy from '~icons/ic/round-content-copy'
import IconOpen from '~icons/ic/round-open-in-new'

/** The address of an agent's public page, to copy, open and share. */
export function PageAddress({ slug }: { slug: string }) {
  const url = useProvider(appEnvProvider).agentPage(slug)
  const share = () => shareLink(url)
  const copy = () => copyLink(url)

  return (
    <>
      <p dir="ltr" className="wrap-anywhere select-all rounded-md bg-muted px-3 py-2.5">
        <ZAddress url={url} />
      </p>
      <ZButton label="فرستادن لینک" icon={IconShare} expand className="mt-2" onPressed={share} />
      <div className="mt-1 flex flex-wrap gap-x-2 gap-y-1 *:grow">
        <ZButton label="کپی لینک" icon={IconCopy} variant="outline" onPressed={copy} />
        <ZButton label="باز کردن" icon={IconOpen} variant="outline" onPressed={() => openInBrowser(url)} />
      </div>
    </>
  )
}

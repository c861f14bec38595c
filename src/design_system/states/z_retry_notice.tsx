import { errorMessage } from '~/core/network/api_error'
import IconRefresh from '~icons/ic/round-refresh'
import { ZButton } from '../buttons/z_button'
import { ZNotice } from './z_notice'

/** One part of a page could not be loaded, while the rest goes on. */
export function ZRetryNotice({ title, error, onRetry }: { title: string; error: unknown; onRetry: () => void }) {
  const retry = <ZButton label="تلاش دوباره" icon={IconRefresh} variant="outline" size="sm" onPressed={onRetry} />
  return <ZNotice tone="danger" title={title} text={errorMessage(error)} action={retry} />
}

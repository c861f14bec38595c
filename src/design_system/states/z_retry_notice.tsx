import { errorMessage } from '~/core/network/api_error'
import IconError from '~icons/ic/round-error-outline'
import IconRefresh from '~icons/ic/round-refresh'
import { ZButton } from '../buttons/z_button'
import { ZNotice } from './z_notice'

interface ZRetryNoticeProps {
  title: string
  error: unknown
  onRetry: () => void
  tone?: 'danger' | 'warning'
}

/** One part of a page could not be loaded, while the rest goes on. */
export function ZRetryNotice({ title, error, onRetry, tone = 'danger' }: ZRetryNoticeProps) {
  const retry = <ZButton label="تلاش دوباره" icon={IconRefresh} variant="outline" size="sm" onPressed={onRetry} />
  return <ZNotice tone={tone} role="status" icon={IconError} title={title} text={errorMessage(error)} action={retry} />
}

import { useContainer } from '~/platform/providers/react'
import { appEnvProvider } from '../config/app_env'
import { resolveLink } from './media_preview_url'

/** The address of a result that the server names by a path or by an absolute link. */
export function useResolvedLink(link: string | null | undefined): string | null {
  return resolveLink(link, useContainer().read(appEnvProvider).apiBaseUrl)
}

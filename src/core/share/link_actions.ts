import { ZToast } from '~/design_system/overlays/z_toast'
import { errorMessage } from '../network/api_error'
import { copyText } from '../utils/clipboard'
import { LINK_COPIED, shareText } from './share_text'

/** What a link's copy button does: the agent is told how it ended. */
export async function copyLink(url: string, { copied = LINK_COPIED, failed = 'لینک را دستی کپی کنید.' } = {}) {
  if (await copyText(url)) ZToast.success(copied)
  else ZToast.error(failed)
}

/** What a link's share button does: `shareText`, with its failure as a toast. Call it inside the tap. */
export async function shareLink(url: string, { title, copied }: { title?: string; copied?: string } = {}) {
  await shareText({ text: url, title }, copied).catch(error => ZToast.error(errorMessage(error)))
}

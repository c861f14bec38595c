import { TransportError } from '~/platform/network/http'
import { toApiError } from './api_error'
import { isWebPage, readBody } from './transport'

const HEAD_BYTES = 1024

/** The file of a reply. No bytes, or the page of a proxy or a filter, count as a line that failed. */
export async function readFile(reply: Response, signal?: AbortSignal): Promise<Blob> {
  // Without a readable body, the status alone gives the sentence.
  if (!reply.ok) throw toApiError(reply.status, await reply.json().catch(() => null))
  const file = await readBody(reply.blob(), signal)
  const head = await file.slice(0, HEAD_BYTES).text()
  signal?.throwIfAborted()
  if (file.size === 0 || isWebPage(head)) throw new TransportError('The reply is not the file')
  return file
}

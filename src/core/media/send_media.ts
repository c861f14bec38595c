import type { ApiClient } from '../network/api_client'
import { jsonObject } from '../network/json'

export type MediaUploadPurpose = 'profile' | 'post'

export interface SendOptions {
  /** Without one, the form has no such field. */
  purpose?: MediaUploadPurpose
  /** Gets the fraction that is sent, from 0 to 1. */
  onProgress?: ((fraction: number) => void) | undefined
  cancelToken?: AbortSignal | undefined
}

/** Stores one file on the server. Gives the answer's "url" as it came, or null when it has none. */
export async function sendMedia(client: ApiClient, file: File, options: SendOptions = {}): Promise<string | null> {
  const { purpose, onProgress, cancelToken } = options
  const body = new FormData()
  body.set('file', file)
  if (purpose) body.set('purpose', purpose)
  const { data } = await client.request('/media', {
    method: 'POST',
    body,
    cancelToken,
    decode: jsonObject(({ url = null }) => String(url)),
    onSendProgress: (sentBytes, totalBytes) => totalBytes > 0 && onProgress?.(sentBytes / totalBytes),
  })
  return data === '' || data === 'null' ? null : data
}

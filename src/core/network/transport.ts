import { type Http, type HttpRequest, TransportError } from '~/platform/network/http'

export interface TransportRequest extends Partial<Omit<HttpRequest, 'url'>> {
  /** Relative to the base URL, with its query. It is joined as a text, so it can never name another host. */
  path: string
  /** The path begins at the server's root in place of the base URL, as those of its files do. */
  isFromOrigin?: boolean
  /** False: the call carries no token and is never refreshed. */
  auth?: boolean
  /** False: a 401 is just a status. */
  canRefresh?: boolean
}

/** Sends requests to the REST server, with its base URL and our headers. Every status is a reply. */
export interface Transport {
  readonly baseUrl: string
  send(request: TransportRequest): Promise<Response>
}

export function plainTransport(http: Http, url: string): Transport {
  const baseUrl = url.replace(/\/$/, '')
  return {
    baseUrl,
    send: ({ path, isFromOrigin, method = 'GET', headers, ...request }) =>
      http({
        ...request,
        cache: 'no-store',
        url: (isFromOrigin ? new URL(baseUrl).origin : baseUrl) + (path.startsWith('/') ? path : `/${path}`),
        method,
        headers: {
          Accept: 'application/json',
          'X-Zolvane-Client': 'android-app',
          ...(typeof request.body === 'string' && { 'Content-Type': 'application/json' }),
          ...headers,
        },
      }),
  }
}

/** A body that breaks off fails as a plain `TypeError` in Chrome, whatever its stream failed with. */
export async function readBody<T>(body: Promise<T>, signal?: AbortSignal): Promise<T> {
  try {
    return await body
  } catch (cause) {
    throw signal?.aborted ? signal.reason : new TransportError('The reply broke off', { cause })
  }
}

/** A proxy, a filter or the sign-in page of a Wi-Fi answers 200 with a page of its own, for a call that never arrived. */
export function isWebPage(text: string): boolean {
  return /^\s*</.test(text) && /<(!doctype html|html|head|body|meta|title|script|iframe|div|h1|p)\b/i.test(text)
}

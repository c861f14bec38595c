import { type Http, TransportError } from '~/platform/network/http'
import type { SessionStore } from '../session/session_store'
import { ApiError, NETWORK_MESSAGE, toApiError } from './api_error'
import { AuthInterceptor } from './auth_interceptor'
import { isJsonObject } from './json'
import { plainTransport, readText, type Transport, type TransportRequest } from './transport'

const LARGE_REPLY_CHARACTERS = 100_000

/** The server's envelope, unwrapped. */
export interface GenericResponse<T> {
  readonly data: T | null
  readonly page: number | null
  readonly pageSize: number | null
  readonly total: number | null
}

type Query = Record<string, string | number | boolean | null | undefined>

export interface RequestOptions<T> {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Null, undefined and empty values are left out. */
  query?: Query
  /** JSON, or a multipart form. */
  body?: object | FormData
  /** Whether the call carries the session's token; true unless given. */
  auth?: boolean
  decode?: (data: unknown) => T
  cancelToken?: AbortSignal | undefined
  onSendProgress?: ((sentBytes: number, totalBytes: number) => void) | undefined
  /** For saving on the way out: the call may outlive the page. */
  keepalive?: boolean | undefined
}

interface ApiClientParts {
  baseUrl: string
  sessionStore: SessionStore
  onSessionExpired: () => void
  http: Http
  /** `JSON.parse` off the main thread. */
  parseLarge: (text: string) => Promise<unknown>
}

/** The one client of the REST server. */
export class ApiClient {
  /** For reads of raw bytes: the base URL, the headers and the token, without the envelope. */
  readonly transport: Transport
  readonly #parseLarge: ApiClientParts['parseLarge']

  constructor({ baseUrl, sessionStore, onSessionExpired, http, parseLarge }: ApiClientParts) {
    this.transport = new AuthInterceptor(plainTransport(http, baseUrl), sessionStore, onSessionExpired)
    this.#parseLarge = parseLarge
  }

  /** Fails with an `ApiError`, with the cancellation, or with the `TypeError` of `decode`. */
  async request<T = unknown>(path: string, options: RequestOptions<T> = {}): Promise<GenericResponse<T>> {
    const { query = {}, body, decode = data => data as T, cancelToken, ...passed } = options
    const { status, ok, text } = await this.#send({
      ...passed,
      path: path + cleanQuery(query),
      body: body === undefined || body instanceof FormData ? body : JSON.stringify(body),
      signal: cancelToken,
    })
    const reply = await this.#readJson(text)
    cancelToken?.throwIfAborted()
    if (!ok) throw toApiError(status, reply)
    const { data = null, page, page_size, total } = isJsonObject(reply) ? reply : {}
    return {
      data: data === null ? null : decode(data),
      page: asInt(page),
      pageSize: asInt(page_size),
      total: asInt(total),
    }
  }

  async #send(request: TransportRequest) {
    try {
      const reply = await this.transport.send(request)
      return { status: reply.status, ok: reply.ok, text: await readText(reply, request.signal) }
    } catch (error) {
      if (!(error instanceof TransportError)) throw error
      throw new ApiError({ statusCode: 0, code: 'network_error', message: NETWORK_MESSAGE })
    }
  }

  async #readJson(text: string): Promise<unknown> {
    try {
      return text.length > LARGE_REPLY_CHARACTERS ? await this.#parseLarge(text) : JSON.parse(text)
    } catch (error) {
      if (error instanceof SyntaxError) return null
      throw error
    }
  }
}

function cleanQuery(query: Query): string {
  const pairs = Object.entries(query).filter(([, value]) => (value ?? '') !== '')
  return pairs.length ? `?${new URLSearchParams(pairs.map(([name, value]) => [name, String(value)]))}` : ''
}

const asInt = (value: unknown) => (typeof value === 'number' ? Math.trunc(value) : null)

import { Emitter } from '~/platform/state/emitter'
import type { Preferences } from '~/platform/storage/preferences'
import type { Transport } from '../network/transport'
import { DAY_MS } from '../utils/durations'
import { BrowserPushGateway } from './push_gateway'
import { logPushFailure } from './push_log'
import { type PushMessage, pushMessageFromRemote } from './push_message'

const TOKEN_KEY = 'demo.push_token'
const QUIET_FOR_MS = DAY_MS

/** For demo builds: messages come over an event stream of the demo server, and so only while the app is open. */
export class DemoPushGateway extends BrowserPushGateway {
  readonly #transport: Transport
  readonly #preferences: Preferences
  readonly #messages = new Emitter<PushMessage>()
  #isListening = false
  override readonly onMessage = this.#messages.subscribe

  constructor(transport: Transport, preferences: Preferences) {
    super()
    this.#transport = transport
    this.#preferences = preferences
  }

  protected async connect(): Promise<string> {
    const token = this.#preferences.get(TOKEN_KEY) ?? `demo-${crypto.randomUUID()}`
    await this.#preferences.set(TOKEN_KEY, token)
    if (!this.#isListening) void this.#listen(token)
    return token
  }

  /** A stream that broke is opened again by the next token sync. */
  async #listen(token: string) {
    this.#isListening = true
    try {
      const request = { path: `/demo/push/${token}`, auth: false, receiveTimeoutMs: QUIET_FOR_MS }
      const reader = (await this.#transport.send(request)).body?.pipeThrough(new TextDecoderStream()).getReader()
      let unfinished = ''
      for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
        const lines = (unfinished + part.value).split('\n')
        unfinished = lines.pop() ?? ''
        for (const line of lines) {
          if (line.startsWith('data:')) this.#messages.emit(pushMessageFromRemote(JSON.parse(line.slice(5))))
        }
      }
    } catch (error) {
      logPushFailure('the demo stream broke', error)
    }
    this.#isListening = false
  }
}

import { type Provider, provider } from '~/platform/providers/container'
import { Emitter } from '~/platform/state/emitter'
import type { SecureKeyValueStorage } from '~/platform/storage/secure_storage'
import { Session } from './session'

const ACCESS_KEY = 'zolevane.access_token'
const REFRESH_KEY = 'zolevane.refresh_token'

/** The session in memory and in the secure storage. When the storage fails, the session lasts for this run. */
export class SessionStore {
  readonly #storage: SecureKeyValueStorage
  readonly #changes = new Emitter<Session | null>()
  /** Encrypting is slower than deleting: unordered, a save could outlive the sign-out after it. */
  #chain: Promise<unknown> = Promise.resolve()
  #current: Session | null = null
  /** What this tab last read from the storage or wrote to it. After a failed write it is older than `current`. */
  #stored: Session | null = null
  #signIn = 0

  /** Listeners run inside `save` and `clear`, before the storage is written. */
  readonly changes = this.#changes.subscribe

  constructor(storage: SecureKeyValueStorage) {
    this.#storage = storage
  }

  get current(): Session | null {
    return this.#current
  }

  /** Changes at every sign-in and sign-out, not at a refresh. Compare it after an `await` to drop a late answer. */
  get signIn(): number {
    return this.#signIn
  }

  /** Once, before the first frame. Nobody is told. */
  async load(): Promise<void> {
    this.#current = await this.readForeign()
  }

  /** The stored session, when it is news to this tab: another tab has refreshed the pair. */
  readForeign(): Promise<Session | null> {
    return this.#inTurn(async storage => {
      const known = this.#stored
      this.#stored = Session.of(await storage.read(ACCESS_KEY), await storage.read(REFRESH_KEY))
      return this.#stored?.refreshToken === known?.refreshToken ? null : this.#stored
    })
  }

  /** Signs in. */
  save(session: Session): Promise<void> {
    this.#signIn++
    return this.renew(session)
  }

  /** Goes on with a refreshed pair. */
  async renew(session: Session): Promise<void> {
    await this.#change(session, async storage => {
      await storage.write(ACCESS_KEY, session.accessToken)
      await storage.write(REFRESH_KEY, session.refreshToken)
      this.#stored = session
    })
  }

  async clear(): Promise<void> {
    this.#signIn++
    await this.#change(null, async storage => {
      await storage.delete(ACCESS_KEY)
      await storage.delete(REFRESH_KEY)
      this.#stored = null
    })
  }

  #change(session: Session | null, store: (storage: SecureKeyValueStorage) => Promise<void>) {
    this.#current = session
    // Its turn is taken before the listeners run, in case one of them changes the session again.
    const stored = this.#inTurn(store)
    this.#changes.emit(session)
    return stored
  }

  #inTurn<T>(operate: (storage: SecureKeyValueStorage) => Promise<T>): Promise<T | null> {
    const result = this.#chain.then(() => operate(this.#storage)).catch(() => null)
    this.#chain = result
    return result
  }
}

export const sessionStoreProvider: Provider<SessionStore> = provider(() => {
  throw new Error('sessionStoreProvider در bootstrap override شود')
})

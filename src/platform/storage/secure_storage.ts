// The web has no keystore. The nearest thing: values encrypted with a key that no script can export.
// It needs https or localhost; elsewhere every operation fails.
import { withLock } from './locks'
import { ObjectStore } from './object_store'

export interface SecureKeyValueStorage {
  read(key: string): Promise<string | null>
  write(key: string, value: string): Promise<void>
  delete(key: string): Promise<void>
}

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const CIPHER = 'AES-GCM'
const CIPHER_KEY = 'cipher-key'

export class PlatformSecureKeyValueStorage implements SecureKeyValueStorage {
  readonly #store = new ObjectStore('secure-storage')

  async read(key: string) {
    const sealed = await this.#store.get<Sealed>(key)
    if (!sealed) return null
    const bytes = await crypto.subtle.decrypt({ name: CIPHER, iv: sealed.iv }, await this.#cipherKey(), sealed.data)
    return new TextDecoder().decode(bytes)
  }

  async write(key: string, value: string) {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const bytes = new TextEncoder().encode(value)
    const data = await crypto.subtle.encrypt({ name: CIPHER, iv }, await this.#cipherKey(), bytes)
    await this.#store.set(key, { iv, data } satisfies Sealed)
  }

  delete(key: string) {
    return this.#store.delete(key)
  }

  #cipherKey(): Promise<CryptoKey> {
    return withLock(CIPHER_KEY, async () => {
      const stored = await this.#store.get<CryptoKey>(CIPHER_KEY)
      if (stored) return stored
      const made = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt'])
      await this.#store.set(CIPHER_KEY, made)
      return made
    })
  }
}

import { expect, test, vi } from 'vitest'
import { ObjectStore } from './object_store'
import { PlatformSecureKeyValueStorage } from './secure_storage'

const raw = new ObjectStore('secure-storage')

test('a value is there after a restart, but lies encrypted under a key that cannot be exported', async () => {
  await new PlatformSecureKeyValueStorage().write('token', 'a secret')
  const restarted = new PlatformSecureKeyValueStorage()
  expect(await restarted.read('token')).toBe('a secret')

  expect(atob(localStorage.getItem('sealed.token') ?? '')).not.toContain('secret')
  expect((await raw.get<CryptoKey>('cipher-key'))?.extractable).toBe(false)

  await restarted.delete('token')
  expect(await restarted.read('token')).toBeNull()
})

test('a value can be replaced on a full disk, and one that an earlier release has stored is still read', async () => {
  const storage = new PlatformSecureKeyValueStorage()
  await storage.write('token', 'first')
  const iv = new Uint8Array(12)
  const key = (await raw.get<CryptoKey>('cipher-key')) as CryptoKey
  const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode('earlier'))
  await raw.set('earlier', { iv, data })
  vi.spyOn(ObjectStore.prototype, 'set').mockRejectedValue(new DOMException('', 'QuotaExceededError'))
  await storage.write('token', 'second')
  const restarted = new PlatformSecureKeyValueStorage()
  expect([await restarted.read('token'), await restarted.read('earlier')]).toEqual(['second', 'earlier'])
})

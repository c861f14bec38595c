import { expect, test } from 'vitest'
import { ObjectStore } from './object_store'
import { PlatformSecureKeyValueStorage } from './secure_storage'

test('a value is there after a restart, but lies encrypted under a key that cannot be exported', async () => {
  await new PlatformSecureKeyValueStorage().write('token', 'a secret')
  const restarted = new PlatformSecureKeyValueStorage()
  expect(await restarted.read('token')).toBe('a secret')

  const raw = new ObjectStore('secure-storage')
  const sealed = await raw.get<{ data: ArrayBuffer }>('token')
  expect(new TextDecoder().decode(sealed?.data)).not.toContain('secret')
  expect((await raw.get<CryptoKey>('cipher-key'))?.extractable).toBe(false)

  await restarted.delete('token')
  expect(await restarted.read('token')).toBeNull()
})

import { expect, onTestFinished, test } from 'vitest'
import { privateFiles } from '~/platform/storage/private_files'
import { MemoryPreferences } from '~/testing/memory_stores'
import { docOf, video } from '../model/docs_testing'
import type { EditorDoc } from '../model/editor_doc'
import { DraftStore, ownerKey } from './draft_store'

function newStore() {
  const root = `test-drafts-${crypto.randomUUID()}`
  onTestFinished(() => privateFiles.removeDirectory(root))
  return new DraftStore(root, new MemoryPreferences())
}

test("an account's folder keeps the name under which phones already store drafts", () => {
  expect(ownerKey(null)).toBe('1393e42b854e188e')
  expect(ownerKey('abc')).toBe('-18e05de6fabea8b5')
  const keys = Array.from({ length: 20_000 }, (_, index) => ownerKey(`${index * 7919}-آژانس`))
  expect(keys.some(key => /^0+-/.test(key))).toBe(true)
})

test('a loaded draft names its missing files, and only unused reversed copies are removed', async () => {
  const store = newStore()
  const at = (name: string) => `${store.mediaDirectory('a')}/${name}`
  const doc = docOf(video('one', 2, { path: at('reversed-1.mp4') }), video('two', 2, { path: at('gone.mp4') }))
  for (const name of ['reversed-1.mp4', 'reversed-2.mp4', 'clip-3.mp4']) await privateFiles.write(at(name), 'x')
  await store.save('a', doc)
  await store.dropOrphanReversed('a', doc)
  expect(await store.load('a')).toEqual({ doc, missing: [at('gone.mp4')] })
  expect((await privateFiles.list(store.mediaDirectory('a'))).sort()).toEqual(['clip-3.mp4', 'reversed-1.mp4'])
  expect(await store.load('b')).toBeNull()
})

test('after an agent has joined a first office, the draft from before is still found in its old folder', async () => {
  const store = newStore()
  const owners = ['["newcomer",null]', '["newcomer",7]', '["other",7]'] as const
  await store.save(owners[0], docOf(video('one', 2)))
  expect(await Promise.all(owners.map(owner => store.findOwner(owner)))).toEqual([owners[0], owners[0], owners[2]])
})

test('what a closing page has noted replaces the draft until the next save, and is cleared with it', async () => {
  const store = newStore()
  const [first, noted, last] = ['one', 'two', 'three'].map(id => docOf(video(id, 2))) as [
    EditorDoc,
    EditorDoc,
    EditorDoc,
  ]
  const loaded = async () => (await store.load('a'))?.doc
  await store.save('a', first)
  const save = store.save('a', first)
  store.note('a', noted)
  await save
  expect(await loaded()).toEqual(noted)
  await store.save('a', last)
  expect(await loaded()).toEqual(last)
  store.note('a', noted)
  await store.clear('a')
  expect(await loaded()).toBeUndefined()
})

test.each([
  '',
  '[]',
  '{"version":2,"doc":{"project":{}}}',
  '{"version":1,"doc":3}',
  '{"version":1,"doc":{"project":{"version":2}}}',
  '{"version":1,"doc":{"project":{"clips":[{"id":7}]}}}',
])('a draft file that contains %j is ignored', async text => {
  const store = newStore()
  await privateFiles.write(`${store.folder('a')}/draft.json`, text)
  expect(await store.load('a')).toBeNull()
})

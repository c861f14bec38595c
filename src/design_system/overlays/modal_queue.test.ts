import { expect, test } from 'vitest'
import type { Navigator } from '~/platform/navigation/navigator'
import { ModalPriority, ModalQueue } from './modal_queue'

function setUp() {
  const queue = new ModalQueue(
    () => ({}) as Navigator,
    () => 1,
  )
  const shown: string[] = []
  let closeFront: (answer: string) => void
  const ask = (id: string, priority?: number) => {
    const modal = () => {
      shown.push(id)
      return new Promise<string>(resolve => {
        closeFront = resolve
      })
    }
    return queue.ask(id, modal, priority)
  }
  const close = (answer = '') => {
    closeFront(answer)
    return new Promise(resolve => setImmediate(resolve))
  }
  return { queue, shown, ask, close }
}

test('modals show one at a time, by priority, then by arrival; an urgent one does not close the open one', async () => {
  const { shown, ask, close } = setUp()
  void ask('push', ModalPriority.pushPrePrompt)
  void ask('update', ModalPriority.appUpdateSoft)
  void ask('first')
  void ask('second')
  void ask('gift', ModalPriority.signupGift)
  expect(shown).toEqual(['push'])
  for (let turn = 0; turn < 4; turn++) await close()
  expect(shown).toEqual(['push', 'gift', 'first', 'second', 'update'])
})

test('an id that is showing or waiting is refused at once, and is free again when its modal has closed', async () => {
  const { shown, ask, close } = setUp()
  const first = ask('a')
  void ask('b')
  expect([await ask('a'), await ask('b')]).toEqual([undefined, undefined])
  await close('yes')
  expect(await first).toBe('yes')
  void ask('a')
  await close()
  expect(shown).toEqual(['a', 'b', 'a'])
})

test('clearing the queue answers the waiting callers; the open modal stays, and its id stays taken', async () => {
  const { queue, shown, ask, close } = setUp()
  void ask('open')
  const waiting = ask('waiting')
  queue.clear()
  expect([await waiting, queue.contains('open'), queue.contains('waiting')]).toEqual([undefined, true, false])
  await close()
  expect([shown, queue.contains('open')]).toEqual([['open'], false])
})

test('a modal that fails, or whose builder throws, frees the queue', async () => {
  const { queue, shown, ask } = setUp()
  const broken = () => {
    throw new Error('broken')
  }
  queue.enqueue('rejects', () => Promise.reject(new Error('failed')))
  queue.enqueue('throws', broken)
  const asked = queue.ask('asked', broken)
  void ask('next')
  await expect(asked).rejects.toThrow('broken')
  await expect.poll(() => shown).toEqual(['next'])
})

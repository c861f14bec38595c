import { expect, test, vi } from 'vitest'
import { ZToaster } from '~/design_system/overlays/z_toast'
import { unloadGuard } from '~/platform/device/unload_guard'
import { demoContainer } from '~/testing/demo_container'
import { conversationProvider } from '../../data/conversations'
import { threadProvider } from '../../data/thread'
import { ReplyDraft } from './reply_draft'

const ID = 'main-conversation-2'

test.for([
  { who: 'nobody is signed in any more', next: null, toastCount: 1 },
  { who: 'the next account must not read the name', next: 'trial', toastCount: 0 },
] as const)('a reply fails late, and $who', async ({ next, toastCount }) => {
  const { container, server, sessionStore, signIn } = demoContainer()
  const draft = new ReplyDraft(container)
  container.listen(threadProvider(ID), () => {})
  await container.read(conversationProvider(ID).future)
  await container.read(threadProvider(ID).future)
  draft.follow(ID)
  draft.type('سلام')
  const toasts = vi.spyOn(ZToaster.instance, 'show')
  vi.spyOn(unloadGuard, 'hold').mockReturnValue(() => {})
  const held = server.switches.holdNext('POST /inbox/conversations/*/messages')
  const sending = draft.send()
  await held.reached
  await sessionStore.clear()
  if (next) await signIn(next)
  held.cut()
  await sending
  expect(toasts).toHaveBeenCalledTimes(toastCount)
})

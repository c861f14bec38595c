import { actionableMessage } from '~/core/network/api_error'
import { FieldErrors } from '~/core/network/field_errors'
import { accountToast } from '~/core/session/account_toast'
import { unloadGuard } from '~/platform/device/unload_guard'
import type { Container } from '~/platform/providers/container'
import { Store } from '~/platform/state/store'
import { conversationProvider } from '../../data/conversations'
import { threadProvider } from '../../data/thread'
import { conversationTitle } from '../../domain/conversation_rules'
import { validateReply } from '../../domain/leads_forms'

/** The reply that is being typed. The page holds it, for the thread goes whenever the plan is checked again. */
export class ReplyDraft extends Store<{ conversationId: string | null; text: string }> {
  readonly errors = new FieldErrors()
  readonly #container: Container

  constructor(container: Container) {
    super({ conversationId: null, text: '' })
    this.#container = container
  }

  /** Another conversation, or none, empties the field. */
  follow(conversationId: string | null): void {
    if (conversationId === this.state.conversationId) return
    this.errors.clear()
    this.set({ conversationId, text: '' })
  }

  type = (text: string): void => this.set({ text })

  send = async (): Promise<void> => {
    const { conversationId } = this.state
    if (conversationId === null) return
    const container = this.#container
    const conversation = container.read(conversationProvider(conversationId)).value
    const thread = threadProvider(conversationId)
    if (!conversation || container.read(thread).value?.pending !== null) return
    const text = this.state.text.trim()
    const problem = validateReply(text)
    if (problem) return this.errors.set('text', problem)
    this.errors.clear()
    this.set({ text: '' })
    const toast = accountToast(container)
    const release = unloadGuard.hold()
    try {
      await container.read(thread.notifier).send(text)
    } catch (error) {
      const isOpen = !this.signal.aborted && this.state.conversationId === conversationId
      if (isOpen) {
        this.set({ text: this.state.text || text })
        this.errors.apply(error, ['text'])
      }
      // The agent may be anywhere by now, so the toast says what has failed.
      toast.error(`پاسخ به ${conversationTitle(conversation)} ارسال نشد. ${actionableMessage(error)}`)
    } finally {
      release()
    }
  }
}

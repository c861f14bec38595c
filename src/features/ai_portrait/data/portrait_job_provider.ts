import type { AiJob } from '~/core/ai_tools/ai_tools_models'
import { sessionOwnerProvider } from '~/core/session/session_owner'
import { Notifier, notifierProvider, type Ref } from '~/platform/providers/container'

class PortraitJobNotifier extends Notifier<AiJob | null> {
  build(ref: Ref): AiJob | null {
    ref.watch(sessionOwnerProvider)
    return null
  }

  /** Aborted when the account changes. */
  get signal(): AbortSignal {
    return this.ref.signal
  }

  set(job: AiJob): void {
    this.state = job
  }
}

/** The portrait page's last job. It outlives the page, but not the account. */
export const portraitJobProvider = notifierProvider(() => new PortraitJobNotifier())

import { sessionOwnerProvider } from '~/core/session/session_owner'
import { Notifier, notifierProvider, type Ref } from '~/platform/providers/container'
import type { PortraitJob } from '../domain/portrait_models'

class PortraitJobNotifier extends Notifier<PortraitJob | null> {
  build(ref: Ref): PortraitJob | null {
    ref.watch(sessionOwnerProvider)
    return null
  }

  /** Aborted when the account changes. */
  get signal(): AbortSignal {
    return this.ref.signal
  }

  set(job: PortraitJob): void {
    this.state = job
  }
}

/** The portrait page's last job. It outlives the page, but not the account. */
export const portraitJobProvider = notifierProvider(() => new PortraitJobNotifier())

import { AsyncNotifier, asyncNotifierProvider, loaded, type Ref } from '~/platform/providers/container'
import type { ContentJob } from '../domain/video_models'
import { type VideoApi, videoApiProvider } from './video_api'

class VideoJobsController extends AsyncNotifier<readonly ContentJob[]> {
  #upsertCount = 0

  build(ref: Ref) {
    return this.#load(ref.watch(videoApiProvider), ref.signal)
  }

  /** Asks again without showing that it does. A failure leaves the list as it is, for the next poll to mend. */
  async refresh(): Promise<void> {
    if (this.state.isLoading) return
    const { ref } = this
    const jobs = await this.#load(ref.read(videoApiProvider), ref.signal).catch(() => null)
    if (jobs && !ref.signal.aborted) this.state = loaded(jobs)
  }

  /** Puts a job that was just paid for at the top. */
  upsert(job: ContentJob): void {
    this.#upsertCount++
    this.state = loaded([job, ...(this.state.value ?? []).filter(({ id }) => id !== job.id)])
  }

  /** A list that was asked for before an order may lack it, and the agent would pay again: then it is asked anew. */
  async #load(api: VideoApi, signal: AbortSignal): Promise<ContentJob[]> {
    const upsertCount = this.#upsertCount
    const jobs = await api.jobs(signal)
    return upsertCount === this.#upsertCount ? jobs : this.#load(api, signal)
  }
}

export const videoJobsProvider = asyncNotifierProvider(() => new VideoJobsController())

import { AppException } from '~/core/network/api_error'
import type { ScheduledPost } from '~/features/content_calendar/exports'
import { PostRuleViolation, type PostSaveBody } from './post_draft'

/** A post with channels and without a time goes out this much later. */
const AT_ONCE_MS = 60_000

interface PostWriter {
  create(body: object): Promise<ScheduledPost>
  update(id: string, changes: object): Promise<ScheduledPost>
}

/** Saves one open post. A new one is created as a draft and then scheduled; a retry never creates it again. */
export class PostSaveFlow {
  /** The draft of a save that did not come to its end. */
  created: ScheduledPost | null = null
  readonly #api: PostWriter

  constructor(api: PostWriter) {
    this.#api = api
  }

  async save(body: PostSaveBody, canContinue: () => boolean, loaded: ScheduledPost | null): Promise<ScheduledPost> {
    const check = () => {
      if (!canContinue()) throw new AppException('دسترسی تغییر کرده است؛ دوباره وارد صفحه شوید.')
    }
    check()
    const target = this.created ?? loaded
    const hasChannels = body.channels.length > 0
    if (target?.status === 'scheduled' && !hasChannels) {
      throw new PostRuleViolation('پست زمان‌بندی‌شده باید حداقل یک کانال انتشار داشته باشد.')
    }
    const shouldSchedule = hasChannels && (!target || target.status === 'draft')
    const { scheduled_at: time, ...timeless } = body
    const content = target?.status === 'published' ? timeless : body
    // Made when it is sent: on a slow line, creating the draft may use up the minute.
    const schedule = () => ({
      status: 'scheduled',
      scheduled_at: time ?? new Date(Date.now() + AT_ONCE_MS).toISOString(),
    })

    let saved: ScheduledPost
    if (target) {
      saved = await this.#api.update(target.id, { ...content, ...(shouldSchedule && schedule()) })
    } else {
      saved = this.created = await this.#api.create(content)
      check()
      if (shouldSchedule) saved = await this.#api.update(saved.id, schedule())
    }
    check()
    this.created = null
    return saved
  }
}

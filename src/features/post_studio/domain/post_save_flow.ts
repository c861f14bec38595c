import { AppException } from '~/core/network/api_error'
import type { ScheduledPost } from '~/features/content_calendar/exports'
import { PostRuleViolation, type PostSaveBody } from './post_draft'

/** A post with channels and without a time goes out this much later. */
const AT_ONCE_MS = 60_000

interface PostWriter {
  get(id: string): Promise<ScheduledPost>
  create(body: object): Promise<ScheduledPost>
  update(id: string, changes: object): Promise<ScheduledPost>
}

/** Saves one open post. A new one is created as a draft and then scheduled; a retry never creates it again. */
export class PostSaveFlow {
  /** The post that an unfinished save has made: a draft, unless it was found to be sent after all. */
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
    const rewrite = (post: ScheduledPost) => this.#api.update(post.id, post.status === 'published' ? timeless : body)

    let saved: ScheduledPost
    if (!target) {
      saved = this.created = await this.#api.create(body)
      check()
      if (shouldSchedule) saved = await this.#schedule(saved, {}, time).catch(error => this.#findSent(saved, error))
    } else if (shouldSchedule) {
      saved = await this.#schedule(target, body, time).catch(error => this.#findSent(target, error).then(rewrite))
    } else {
      saved = await rewrite(target)
    }
    check()
    this.created = null
    if (saved.status === 'skipped') throw new AppException('این پست پیش‌تر حذف شده است و منتشر نمی‌شود.')
    return saved
  }

  /** The minute counts from now: on a slow line, creating the draft may have used one up. */
  #schedule({ id }: ScheduledPost, content: object, time = new Date(Date.now() + AT_ONCE_MS).toISOString()) {
    return this.#api.update(id, { ...content, status: 'scheduled', scheduled_at: time })
  }

  /**
   * This request or an earlier one may have arrived and only lost its answer. The post then goes out, and the agent
   * must not be told that it is a draft.
   */
  async #findSent({ id }: ScheduledPost, failure: unknown): Promise<ScheduledPost> {
    const post = await this.#api.get(id).catch(() => Promise.reject(failure))
    if (post.status !== 'scheduled' && post.status !== 'published') throw failure
    this.created &&= post
    return post
  }
}

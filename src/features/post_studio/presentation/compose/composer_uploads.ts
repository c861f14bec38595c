import type { MediaKind } from '~/core/media/media_rules'
import { MediaUploadException } from '~/core/media/media_upload_exception'
import { type PickedMedia, profileMediaServiceProvider } from '~/core/media/profile_media_service'
import { AppException, errorMessage } from '~/core/network/api_error'
import { ZToast } from '~/design_system/overlays/z_toast'
import { imageMedia, videoMedia } from '~/features/content_calendar/exports'
import { haptics } from '~/platform/device/haptics'
import { videos } from '~/platform/media/videos'
import { TransportError } from '~/platform/network/http'
import { files } from '~/platform/storage/files'
import { isPostVideoLength, MAX_VIDEO_SECONDS } from '../../domain/post_draft'
import type { PostComposer } from './post_composer'

const WRONG_LENGTH = 'مدت ویدیو باید بین ۱ تا ۶۰ ثانیه باشد.'

/** Sends one file at a time. What a cut line has held back stays in the composer's `unsent`, and can be sent again. */
export class ComposerUploads {
  readonly #composer: PostComposer

  constructor(composer: PostComposer) {
    this.#composer = composer
  }

  get #service() {
    return this.#composer.container.read(profileMediaServiceProvider)
  }

  async pick(kind: MediaKind, source: 'gallery' | 'camera'): Promise<void> {
    const composer = this.#composer
    // Before a video's length is read: a post that was saved meanwhile would go without it.
    const onPicked = () => composer.update({ upload: { kind, progress: 0 } })
    try {
      const file = await this.#service.pick(kind, source, { maxVideoSeconds: MAX_VIDEO_SECONDS, onPicked })
      if (file) await this.#send(file)
    } catch (error) {
      composer.update({ upload: null })
      // Only the length of a video is read here.
      const text = error instanceof MediaUploadException ? WRONG_LENGTH : errorMessage(error)
      if (!composer.signal.aborted) composer.showMediaProblem(text)
    }
  }

  readonly retry = async (): Promise<void> => {
    for (const file of this.#composer.state.unsent) if (!(await this.#send(file))) return
  }

  readonly giveUp = (): void => {
    this.free()
    this.#composer.update({ unsent: [] })
    this.#composer.edit({}, 'media')
  }

  /** For the end of the page. */
  free(): void {
    for (const { path } of this.#composer.state.unsent) files.free(path)
  }

  /** Whether it has joined the post. */
  async #send(file: PickedMedia): Promise<boolean> {
    const composer = this.#composer
    const { signal } = composer
    const { kind } = file
    const onProgress = (progress: number) => composer.update({ upload: { kind, progress } })
    onProgress(0)
    composer.update({ unsent: composer.state.unsent.filter(other => other !== file) })
    composer.edit({}, 'media')
    let canRetry = false
    try {
      const seconds = kind === 'video' ? await secondsOf(file) : null
      const media = seconds === null ? file : { ...file, durationSeconds: seconds }
      const url = await this.#service.upload(media, { purpose: 'post', onProgress, cancelToken: signal })
      signal.throwIfAborted()
      const added = seconds === null ? imageMedia(url) : videoMedia(url, seconds)
      composer.edit({ media: [...composer.state.form.media, added] }, 'media')
      haptics.play('selection')
      ZToast.success('رسانه بارگذاری شد')
      return true
    } catch (error) {
      if (signal.aborted) return false
      canRetry = error instanceof TransportError || (error instanceof MediaUploadException && error.retryable)
      if (canRetry) composer.update({ unsent: [...composer.state.unsent, file] })
      composer.showMediaProblem(errorMessage(error))
      return false
    } finally {
      composer.update({ upload: null })
      if (!canRetry) files.free(file.path)
    }
  }
}

async function secondsOf({ path, durationSeconds = 0 }: PickedMedia): Promise<number> {
  let seconds = durationSeconds
  try {
    seconds ||= Math.ceil((await videos.durationMs(files.read(path))) / 1000)
  } catch (error) {
    // A dead line keeps the length from being read too, which says nothing of the file.
    if (error instanceof TransportError) throw error
  }
  if (!isPostVideoLength(seconds)) throw new AppException(WRONG_LENGTH)
  return seconds
}

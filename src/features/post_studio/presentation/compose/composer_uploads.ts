import type { MediaKind } from '~/core/media/media_rules'
import { MediaUploadException } from '~/core/media/media_upload_exception'
import { type PickedMedia, profileMediaServiceProvider } from '~/core/media/profile_media_service'
import { UploadQueue } from '~/core/media/upload_queue'
import { AppException, errorMessage } from '~/core/network/api_error'
import { ZToast } from '~/design_system/overlays/z_toast'
import { imageMedia, type PostMedia, videoMedia } from '~/features/content_calendar/exports'
import { haptics } from '~/platform/device/haptics'
import { videos } from '~/platform/media/videos'
import { TransportError } from '~/platform/network/http'
import { files } from '~/platform/storage/files'
import { isPostVideoLength, MAX_VIDEO_SECONDS } from '../../domain/post_draft'
import type { PostComposer } from './post_composer'

const WRONG_LENGTH = 'مدت ویدیو باید بین ۱ تا ۶۰ ثانیه باشد.'

/** Picks and sends the post's photos and videos. The composer's state shows how far they are. */
export class ComposerUploads {
  readonly #composer: PostComposer
  readonly #queue: UploadQueue<PostMedia>

  constructor(composer: PostComposer) {
    this.#composer = composer
    this.#queue = new UploadQueue({
      owner: composer,
      upload: async (file, options) => {
        composer.edit({}, 'media')
        const seconds = file.kind === 'video' ? await secondsOf(file) : null
        const media = seconds === null ? file : { ...file, durationSeconds: seconds }
        const url = await this.#service.upload(media, { purpose: 'post', ...options })
        return seconds === null ? imageMedia(url) : videoMedia(url, seconds)
      },
      onUploaded(added) {
        if (!composer.isWritable) return
        composer.edit({ media: [...composer.state.form.media, added] }, 'media')
        haptics.play('selection')
        ZToast.success('رسانه بارگذاری شد')
      },
      onChanged: uploads => composer.update({ uploads }),
      onFailed: error => composer.showMediaProblem(errorMessage(error)),
    })
  }

  get #service() {
    return this.#composer.container.read(profileMediaServiceProvider)
  }

  pick(kind: MediaKind, source: 'gallery' | 'camera'): Promise<void> {
    return this.#queue.pick(onPicked =>
      this.#service.pick(kind, source, { maxVideoSeconds: MAX_VIDEO_SECONDS, onPicked }).catch(cause => {
        // Only the length of a video is read here.
        throw cause instanceof MediaUploadException ? new AppException(WRONG_LENGTH, { cause }) : cause
      }),
    )
  }

  readonly retry = (): Promise<void> => this.#queue.send()

  readonly giveUp = (): void => {
    this.#queue.giveUp()
    this.#composer.edit({}, 'media')
  }
}

async function secondsOf({ path, durationSeconds = 0 }: PickedMedia): Promise<number> {
  const readMs = () =>
    videos.durationMs(files.read(path)).catch(error => {
      // A dead line keeps the length from being read too, which says nothing of the file.
      if (error instanceof TransportError) throw error
      return 0
    })
  const seconds = durationSeconds || Math.ceil((await readMs()) / 1000)
  if (!isPostVideoLength(seconds)) throw new AppException(WRONG_LENGTH)
  return seconds
}

import { appEnvProvider } from '~/core/config/app_env'
import { fetchMediaProvider } from '~/core/media/fetch_media'
import { mediaPreviewUrl } from '~/core/media/media_preview_url'
import { AppException } from '~/core/network/api_error'
import type { PostMedia } from '~/features/content_calendar/exports'
import { provider } from '~/platform/providers/container'
import { postFiles } from '../domain/post_download_names'

const FETCH_FAILED_MESSAGE = 'دریافت یکی از فایل‌های پست انجام نشد. دوباره تلاش کنید.'

/** Fetches all files of a post, or none: half a post must not be published by hand. */
export const postDownloaderProvider = provider(ref => {
  const { apiBaseUrl } = ref.watch(appEnvProvider)
  const fetchMedia = ref.watch(fetchMediaProvider)

  return async (media: readonly PostMedia[], signal: AbortSignal): Promise<File[]> => {
    if (!media.some(({ url }) => url)) throw new AppException('این پست رسانه‌ای برای دانلود ندارد.')
    const wanted = postFiles(media).map(({ name, url }) => {
      const address = mediaPreviewUrl(url, apiBaseUrl)
      if (address === null) throw new AppException(FETCH_FAILED_MESSAGE)
      return { name, address }
    })
    const fetchFile = async ({ name, address }: (typeof wanted)[number]) => {
      const content = await fetchMedia(address, { signal })
      return new File([content], name, { type: content.type })
    }
    return Promise.all(wanted.map(fetchFile)).catch(cause => {
      throw new AppException(FETCH_FAILED_MESSAGE, { cause })
    })
  }
})

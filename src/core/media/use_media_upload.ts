import { useEffect, useRef, useState } from 'react'
import { ZToast } from '~/design_system/overlays/z_toast'
import { useContainer } from '~/platform/providers/react'
import { files } from '~/platform/storage/files'
import { errorMessage } from '../network/api_error'
import type { MediaKind, MediaSource } from './media_rules'
import { MediaUploadException } from './media_upload_exception'
import { type PickedMedia, profileMediaServiceProvider } from './profile_media_service'

export type UploadState =
  | { status: 'idle' }
  | { status: 'uploading'; progress: number }
  /** The file is kept only while sending it again can help. */
  | { status: 'failed'; message: string; pending: PickedMedia | null }

export interface UploadListener {
  /** Gets the new address, or the empty text when the media is removed. */
  onChanged: (url: string) => void
  /** Told when an upload starts and when it ends, also after the component has gone. */
  onBusyChanged?: ((isBusy: boolean) => void) | undefined
}

/** Picks and uploads one file at a time for a component. */
export function useMediaUpload(listener: UploadListener) {
  const container = useContainer()
  const [state, setState] = useState<UploadState>({ status: 'idle' })
  // An upload outlasts many drawings, and must report to the newest one. Null once the component has gone.
  const shown = useRef<UploadListener | null>(null)
  const kept = useRef<PickedMedia | null>(null)
  useEffect(() => {
    shown.current = listener
    return () => {
      shown.current = null
    }
  })
  useEffect(() => () => free(kept.current), [])

  /** Keeps `media` for a retry, in place of the file that was kept before. */
  function keep(media: PickedMedia | null) {
    if (kept.current !== media) free(kept.current)
    kept.current = media
  }

  function fail(error: unknown, media: PickedMedia | null) {
    keep(error instanceof MediaUploadException && error.retryable ? media : null)
    setState({ status: 'failed', message: errorMessage(error), pending: kept.current })
  }

  async function upload(media: PickedMedia) {
    const reportBusy = (isBusy: boolean) => (shown.current ?? listener).onBusyChanged?.(isBusy)
    const onProgress = (progress: number) => setState({ status: 'uploading', progress })
    keep(media)
    onProgress(0)
    reportBusy(true)
    try {
      const url = await container.read(profileMediaServiceProvider).upload(media, { onProgress })
      keep(null)
      setState({ status: 'idle' })
      if (!shown.current) return
      shown.current.onChanged(url)
      ZToast.success('رسانه بارگذاری شد')
    } catch (error) {
      fail(error, media)
    } finally {
      reportBusy(false)
    }
  }

  async function pick(kind: MediaKind, source: MediaSource) {
    if (!shown.current) return
    try {
      const media = await container.read(profileMediaServiceProvider).pick(kind, source)
      if (media && shown.current) void upload(media)
      else free(media)
    } catch (error) {
      fail(error, null)
    }
  }

  return { state, pick, upload }
}

function free(media: PickedMedia | null) {
  if (media) files.free(media.path)
}

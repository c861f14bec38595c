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
  /** Told when a file is picked or sent again, and when its upload ends, also after the component has gone. */
  onBusyChanged?: ((isBusy: boolean) => void) | undefined
}

/** Picks and uploads one file at a time for a component. */
export function useMediaUpload(listener: UploadListener) {
  const container = useContainer()
  const [state, setState] = useState<UploadState>({ status: 'idle' })
  // An upload outlasts many drawings, and must report to the newest one. Null once the component has gone.
  const shown = useRef<UploadListener | null>(null)
  const kept = useRef<PickedMedia | null>(null)
  const isBusy = useRef(false)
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

  function reportBusy(isNowBusy: boolean) {
    if (isBusy.current === isNowBusy) return
    isBusy.current = isNowBusy
    const { onBusyChanged } = shown.current ?? listener
    onBusyChanged?.(isNowBusy)
  }

  const onProgress = (progress: number) => setState({ status: 'uploading', progress })

  function begin() {
    onProgress(0)
    reportBusy(true)
  }

  async function upload(media: PickedMedia) {
    keep(media)
    begin()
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
      const media = await container.read(profileMediaServiceProvider).pick(kind, source, { onPicked: begin })
      if (!media) return
      if (shown.current) return void upload(media)
      free(media)
    } catch (error) {
      fail(error, null)
    }
    reportBusy(false)
  }

  return { state, pick, upload }
}

function free(media: PickedMedia | null) {
  if (media) files.free(media.path)
}

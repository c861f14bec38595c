import { useMemo, useSyncExternalStore } from 'react'
import { lifecycle } from '../device/lifecycle'
import { TransportError } from '../network/http'
import { Emitter } from '../state/emitter'

export interface VideoState {
  readonly status: 'loading' | 'ready' | 'failed'
  /** Null unless it has failed. */
  readonly error: Error | null
  readonly isPlaying: boolean
  /** 16:9 while the video has none. */
  readonly aspectRatio: number
  readonly durationMs: number
  readonly positionMs: number
  readonly bufferedMs: number
}

const LOADING: VideoState = {
  status: 'loading',
  error: null,
  isPlaying: false,
  aspectRatio: 16 / 9,
  durationMs: 0,
  positionMs: 0,
  bufferedMs: 0,
}
const EVENTS = ['loadedmetadata', 'emptied', 'resize', 'error', 'play', 'pause', 'timeupdate', 'seeking', 'progress']

/** Drives one `<video ref={player.attach} />` that has no controls of its own. It pauses when the app is left. */
export class VideoPlayer {
  state = LOADING
  readonly #changes = new Emitter()
  readonly subscribe = this.#changes.subscribe
  readonly #source: string | Blob
  #video: HTMLVideoElement | null = null

  constructor(source: string | Blob) {
    this.#source = source
  }

  readonly attach = (video: HTMLVideoElement): (() => void) => {
    const url = typeof this.#source === 'string' ? this.#source : URL.createObjectURL(this.#source)
    const read = () => {
      this.state = stateOf(video)
      this.#changes.emit()
    }
    for (const name of EVENTS) video.addEventListener(name, read)
    const unsubscribe = lifecycle.subscribe(state => state === 'hidden' && video.pause())
    this.#video = Object.assign(video, { playsInline: true, preload: 'metadata', src: url })
    return () => {
      this.#video = null
      unsubscribe()
      for (const name of EVENTS) video.removeEventListener(name, read)
      // Only this gives the decoder back at once, and a phone has few.
      video.removeAttribute('src')
      video.load()
      if (url !== this.#source) URL.revokeObjectURL(url)
    }
  }

  /** Pauses, or plays; a video that has ended starts over. */
  readonly toggle = (): void => {
    if (!this.#video?.paused) this.#video?.pause()
    // An interrupted or refused start leaves it paused, and a broken file reports itself by its "error" event.
    else this.#video.play().catch(() => {})
  }

  readonly seek = (positionMs: number): void => {
    if (this.#video) this.#video.currentTime = positionMs / 1000
  }

  readonly reload = (): void => this.#video?.load()
}

/** Keep the `<video>` mounted in every status: it is what loads. */
export function useVideoPlayer(source: string | Blob): [VideoPlayer, VideoState] {
  const player = useMemo(() => new VideoPlayer(source), [source])
  return [player, useSyncExternalStore(player.subscribe, () => player.state)]
}

function stateOf(video: HTMLVideoElement): VideoState {
  const { error, buffered } = video
  if (error) {
    const isLineDown = error.code === MediaError.MEDIA_ERR_NETWORK || !navigator.onLine
    return { ...LOADING, status: 'failed', error: new (isLineDown ? TransportError : Error)(error.message) }
  }
  if (video.readyState < video.HAVE_METADATA) return LOADING
  return {
    status: 'ready',
    error: null,
    isPlaying: !video.paused,
    aspectRatio: video.videoWidth / video.videoHeight || LOADING.aspectRatio,
    durationMs: video.duration * 1000,
    positionMs: video.currentTime * 1000,
    bufferedMs: buffered.length ? buffered.end(buffered.length - 1) * 1000 : 0,
  }
}

import { VideoPlayer } from './video_player'

/** No video is as long: a seek there lands at its end. */
const FAR_END_MS = 1e10

export const videoProbe = {
  /** The length of the video at `url` in whole milliseconds, read by the player without a token. */
  durationMs(url: string, signal: AbortSignal): Promise<number> {
    signal.throwIfAborted()
    const player = new VideoPlayer(url)
    const release = player.attach(document.createElement('video'))
    return new Promise<number>((resolve, reject) => {
      let hasSought = false
      signal.addEventListener('abort', () => reject(signal.reason))
      player.subscribe(() => {
        const { status, error, durationMs } = player.state
        if (status === 'failed') reject(error)
        if (status !== 'ready') return
        if (Number.isFinite(durationMs)) return resolve(Math.round(durationMs))
        // A streamed recording names no length until its end has been seen.
        if (!hasSought) player.seek(FAR_END_MS)
        hasSought = true
      })
    }).finally(release)
  },
}

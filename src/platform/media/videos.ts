import { loadScript } from '../network/load_script'

export const videos = {
  /** Fetches the reader ahead of its use. Should that fail, `durationMs` tries again and says so. */
  prepare(): void {
    import('./mp4_duration').catch(() => {})
  },

  /** Read from the tables of an MP4 or MOV, so it needs none of the file's codecs. Fails for anything else. */
  async durationMs(content: Blob): Promise<number> {
    const { readDurationMs } = await loadScript(() => import('./mp4_duration'))
    return readDurationMs(content)
  },
}

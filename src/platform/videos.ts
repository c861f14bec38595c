import { loadScript } from './load_script'

export const videos = {
  /** Read from the tables of an MP4 or MOV, so it needs none of the file's codecs. Fails for anything else. */
  async durationMs(content: Blob): Promise<number> {
    const { readDurationMs } = await loadScript(import('./mp4_duration'))
    return readDurationMs(content)
  },
}

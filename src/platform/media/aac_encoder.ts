import { canEncodeAudio, Quality } from 'mediabunny'
import { loadScript } from '../network/load_script'

export const AAC_QUALITY = new Quality({ bitrate: 128_000 })

/** Chromium on Linux plays AAC but does not encode it; an encoder of 1 MB is fetched only there. */
export async function prepareAacEncoder(): Promise<void> {
  if (await canEncodeAudio('aac', { quality: AAC_QUALITY })) return
  const { registerAacEncoder } = await loadScript(() => import('@mediabunny/aac-encoder'))
  registerAacEncoder()
}

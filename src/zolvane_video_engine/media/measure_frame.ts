import { measureImage } from '~/platform/media/measure_image'
import { failsAs } from '../engine_error'
import { frameSize, rotatedSize, type Size } from '../project/frame'
import type { MainClip, VideoProject } from '../project/video_project'
import { probe } from './probe'
import { readMedia } from './read_media'

/** The output's size. The format "original" takes it from the first clip's file. */
export async function measureFrame(project: VideoProject): Promise<Size> {
  const [first] = project.clips
  return frameSize(project, first && project.outputFormat === 'original' ? await uprightSize(first) : null)
}

async function uprightSize({ kind, path }: MainClip): Promise<Size> {
  if (kind === 'video') return rotatedSize(await probe(path))
  return failsAs('unsupported', measureImage(await readMedia(path)))
}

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
  const photo = await failsAs('unsupported', createImageBitmap(await readMedia(path)))
  const size = { width: photo.width, height: photo.height }
  photo.close()
  return size
}

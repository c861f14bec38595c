import { failsAs } from '../engine_error'
import { frameSize, type Size } from '../project/frame'
import type { MainClip, VideoProject } from '../project/video_project'
import { probe } from './probe'
import { readMedia } from './read_media'

/** The output's size. The format "original" takes it from the first clip's file. */
export async function measureFrame(project: VideoProject): Promise<Size> {
  const [first] = project.clips
  return frameSize(project, first && project.outputFormat === 'original' ? await uprightSize(first) : null)
}

async function uprightSize({ kind, path }: MainClip): Promise<Size> {
  if (kind === 'video') {
    const { width, height, rotation } = await probe(path)
    return rotation % 180 === 0 ? { width, height } : { width: height, height: width }
  }
  const photo = await failsAs('unsupported', createImageBitmap(await readMedia(path)))
  const size = { width: photo.width, height: photo.height }
  photo.close()
  return size
}

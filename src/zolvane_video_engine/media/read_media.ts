import { files } from '~/platform/storage/files'
import { privateFiles } from '~/platform/storage/private_files'
import { asEngineError, EngineError } from '../engine_error'

/** A path with a leading slash is one of the page's register of files; any other lies in the private file system. */
export async function readMedia(path: string): Promise<Blob> {
  try {
    const content = path.startsWith('/') ? files.read(path) : await privateFiles.read(path)
    if (content) return content
  } catch (error) {
    throw asEngineError(error, 'io')
  }
  throw new EngineError('io', `No file at ${path}`)
}

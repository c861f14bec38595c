import { api, type Context, ok, refuse, refuseInvalid, signedIn, site } from '../api'
import { fileReply } from '../file_reply'
import { readSeededFile } from '../read_file'
import { SEEDED_FILES } from '../seeds/files'
import { SAMPLE_VIDEO_PATH, sampleVideo, uploadsOf } from '../seeds/media'
import { formOf, storeUpload } from '../uploads'
import { requireActive } from './plan'

export const mediaRoutes = site()
  .route('/', api().post('/media', receiveMedia))
  // An <img> cannot send a token, so files are open to all, under names that nobody can guess.
  .get('/media/uploads/:name', serveFile)
  .get('/video-library/:name', serveFile)
  .get(SAMPLE_VIDEO_PATH, c => fileReply(c, sampleVideo()))

async function receiveMedia(c: Context) {
  requireActive(signedIn(c))
  const { file, purpose } = await formOf(c)
  if (purpose !== undefined && purpose !== 'profile' && purpose !== 'post') {
    refuseInvalid({ purpose: 'کاربرد فایل مشخص نیست.' })
  }
  const kinds = purpose === 'post' ? (['photo', 'video', 'audio'] as const) : (['photo', 'video'] as const)
  return ok(c, { url: await storeUpload(c.env, file, { field: 'file', kinds }) }, 201)
}

async function serveFile(c: Context) {
  const { path } = c.req
  const content = SEEDED_FILES.has(path) ? await readSeededFile(path) : uploadsOf(c.env).get(path)
  return fileReply(c, content ?? refuse(404, 'not_found', 'فایل پیدا نشد'))
}

import { api, type Context, ok, refuse, refuseInvalid, signedIn, site } from '../api'
import { fileReply } from '../file_reply'
import { pictureAt } from '../pictures/picture'
import { SAMPLE_VIDEO_PATH, sampleVideo, uploadsOf } from '../seeds/media'
import { newId } from '../store'
import { requireActive } from './plan'

const MIB = 1024 * 1024
const PHOTO = { maxBytes: 2 * MIB, tooLarge: 'حجم هر عکس نباید بیشتر از ۲ مگابایت باشد.' }
const VIDEO = { maxBytes: 200 * MIB, tooLarge: 'حجم هر ویدیو نباید بیشتر از ۲۰۰ مگابایت باشد.' }

/** Each is known by its first bytes: the name and the type that the sender gives count for nothing. */
const FORMATS = [
  { head: /^\xff\xd8\xff/, type: 'image/jpeg', extension: 'jpg', ...PHOTO },
  { head: /^\x89PNG/, type: 'image/png', extension: 'png', ...PHOTO },
  { head: /^RIFF.{4}WEBP/s, type: 'image/webp', extension: 'webp', ...PHOTO },
  { head: /^.{4}ftyp(iso|mp4|avc1|dash|M4V)/s, type: 'video/mp4', extension: 'mp4', ...VIDEO },
]

export const mediaRoutes = site()
  .route('/', api().post('/media', storeUpload))
  // An <img> cannot send a token, so files are open to all, under names that nobody can guess.
  .get('/media/uploads/:name', c => found(c, uploadsOf(c.env).get(c.req.path)))
  .get('/media/pictures/:name', c => found(c, pictureAt(c.req.path)))
  .get(SAMPLE_VIDEO_PATH, c => fileReply(c, sampleVideo()))

async function storeUpload(c: Context) {
  requireActive(signedIn(c))
  const { file, purpose } = await c.req.parseBody().catch(() => refuse(400, 'bad_request', 'درخواست خوانده نشد'))
  if (purpose !== undefined && purpose !== 'profile' && purpose !== 'post') {
    refuseInvalid({ purpose: 'کاربرد فایل مشخص نیست.' })
  }
  if (!(file instanceof Blob)) return refuseInvalid({ file: 'فایلی فرستاده نشده است.' })
  const head = String.fromCharCode(...new Uint8Array(await file.slice(0, 12).arrayBuffer()))
  const format = FORMATS.find(candidate => candidate.head.test(head))
  if (!format) return refuseInvalid({ file: 'فقط عکس JPEG، PNG یا WebP و ویدیوی MP4 پذیرفته می‌شود.' })
  if (file.size > format.maxBytes) refuse(413, 'file_too_large', format.tooLarge)
  const url = `/media/uploads/${newId()}.${format.extension}`
  uploadsOf(c.env).set(url, file.slice(0, file.size, format.type))
  return ok(c, { url }, 201)
}

function found(c: Context, content: Blob | null | undefined) {
  return content ? fileReply(c, content) : refuse(404, 'not_found', 'فایل پیدا نشد')
}

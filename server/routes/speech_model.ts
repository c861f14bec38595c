import { api, signedIn } from '../api'
import { fileReply } from '../file_reply'
import { speechModel } from '../seeds/speech_model'
import { requireFeature } from './plan'

export const speechModelRoutes = api().get('/device-stt/model', c => {
  requireFeature(signedIn(c), 'call_assistant')
  const reply = fileReply(c, speechModel())
  // The app keeps the file itself; a copy in the browser's cache would double it.
  reply.headers.set('Cache-Control', 'no-store')
  return reply
})

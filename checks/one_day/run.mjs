// One agent's day in the built app, over real HTTP and with its service worker.
import { buildDemo, serve } from '../../scripts/built_app.mjs'
import { openPhone } from './phone.mjs'
import { callsGoAroundWorker } from './stretches/around_worker.mjs'
import { refusesForeignScript } from './stretches/foreign_script.mjs'
import { handOver } from './stretches/hand_over.mjs'
import { signIn } from './stretches/sign_in.mjs'
import { tellsOldBrowser } from './stretches/too_old.mjs'
import { WORK, walk, wordsOfDay } from './walk.mjs'

const phone = await openPhone(await serve(await buildDemo()))
await walk(
  phone,
  [tellsOldBrowser, refusesForeignScript, signIn, callsGoAroundWorker, ...WORK, handOver],
  wordsOfDay(1),
)
await phone.close()
process.exit()

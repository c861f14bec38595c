// Three days of work in one page, which is never reloaded: what it keeps of them, and what its home sends when left alone.
import { buildDemo, serve } from '../../scripts/built_app.mjs'
import { callOf, expect, openPhone } from './phone.mjs'
import { signIn } from './stretches/sign_in.mjs'
import { WORK, walk, wordsOfDay } from './walk.mjs'

const MAX_GROWTH_PERCENT = 10
const SHELL_POLL = ['GET /notifications/important', 'GET /notifications/unread-count']
/** Once it has been opened, the contacts tab keeps its follow-ups fresh, also while another tab is shown. */
const FOLLOW_UPS_POLL = 'GET /contacts/call-follow-ups'

const phone = await openPhone(await serve(await buildDemo()))
const { cdp } = phone

async function goHome({ openTab, sees }) {
  await openTab('بیشتر')
  await openTab('خانه')
  await sees('سلام مریم')
}

/**
 * The heap in all, and the app's data in it. The rest is mostly machine code, which the browser goes on compiling for
 * the functions that run often: about a megabyte a day here, with no leak behind it.
 */
async function weighHeap() {
  const chunks = []
  const gather = ({ chunk }) => chunks.push(chunk)
  cdp.on('HeapProfiler.addHeapSnapshotChunk', gather)
  await cdp.send('HeapProfiler.collectGarbage')
  await cdp.send('HeapProfiler.takeHeapSnapshot')
  cdp.off('HeapProfiler.addHeapSnapshotChunk', gather)

  const { snapshot, nodes } = JSON.parse(chunks.join(''))
  const {
    node_fields: fields,
    node_types: [types],
  } = snapshot.meta
  const sizeAt = fields.indexOf('self_size')
  let dataBytes = 0
  for (let at = 0; at < nodes.length; at += fields.length) {
    if (!['code', 'native'].includes(types[nodes[at]])) dataBytes += nodes[at + sizeAt]
  }
  const { usedSize } = await cdp.send('Runtime.getHeapUsage')
  return { data: dataBytes, all: usedSize, ...(await cdp.send('Memory.getDOMCounters')) }
}

/** The calls from one tick of the shell's poll to the third: a minute, which no other poll outlasts. */
async function leaveHomeAlone({ page }) {
  const tick = () => page.waitForRequest(request => callOf(request) === SHELL_POLL[0])
  await tick()
  const calls = new Set()
  page.on('request', request => calls.add(callOf(request)))
  await tick()
  await tick()
  calls.delete(FOLLOW_UPS_POLL)
  expect([...calls].sort()).toEqual(SHELL_POLL)
}

await walk(phone, [signIn])
const heaps = []
for (const number of [1, 2, 3]) {
  await walk(phone, [...WORK, goHome], wordsOfDay(number))
  heaps.push(await weighHeap())
}
await walk(phone, [leaveHomeAlone])
await phone.close()

const growthPercent = key => (heaps[2][key] / heaps[0][key] - 1) * 100
const ROWS = {
  data: 'bytes of data',
  all: 'bytes of heap, with code',
  nodes: 'DOM nodes',
  jsEventListeners: 'listeners',
}
for (const [key, name] of Object.entries(ROWS)) {
  console.log(
    `${name}: ${heaps.map(heap => heap[key].toLocaleString('en')).join(' → ')} (${growthPercent(key).toFixed(1)} %)`,
  )
}
const hasLeak = ['data', 'nodes', 'jsEventListeners'].some(key => growthPercent(key) >= MAX_GROWTH_PERCENT)
if (hasLeak) console.error(`The data, the nodes or the listeners grew by ${MAX_GROWTH_PERCENT} % or more.`)
process.exit(hasLeak ? 1 : 0)

import { expect, test } from 'vitest'
import { lateReads } from './late_reads.mjs'

const READ = 'container.read(ticketsApiProvider)'

test.each([
  ['before the first "await"', `async function send() { const api = ${READ}; await api.send() }`, 0],
  ['as part of it', `async function send() { await ${READ}.send() }`, 0],
  ['in a press', `function Page() { return <button onClick={() => ${READ}.send()} /> }`, 0],
  ['after an "await"', `async function send() { await check(); await ${READ}.send() }`, 1],
  ['in what a task hands on', `async function send() { return sendOnce(() => ${READ}.send()) }`, 1],
  ['in what a constructor hands on', `class Form { constructor() { this.send = () => ${READ}.send() } }`, 1],
  ['in a getter', `class Form { get api() { return ${READ} } }`, 1],
])('an API that is read %s', (_, source, count) => {
  expect(lateReads('a.tsx', source)).toHaveLength(count)
})

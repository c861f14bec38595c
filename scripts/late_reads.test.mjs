import { expect, test } from 'vitest'
import { lateReads } from './late_reads.mjs'

const READ = 'container.read(ticketsApiProvider)'

test.each([
  ['is allowed before the first "await"', `async function send() { const api = ${READ}; await api.send() }`, 0],
  ['is allowed as part of the first "await"', `async function send() { await ${READ}.send() }`, 0],
  ['is allowed at the press of a button', `function Page() { return <button onClick={() => ${READ}.send()} /> }`, 0],
  ['is reported after an "await"', `async function send() { await check(); await ${READ}.send() }`, 1],
  ['is reported in a callback of a task', `async function send() { return sendOnce(() => ${READ}.send()) }`, 1],
  [
    'is reported in a callback of a constructor',
    `class Form { constructor() { this.send = () => ${READ}.send() } }`,
    1,
  ],
  ['is reported in a getter', `class Form { get api() { return ${READ} } }`, 1],
])('reading an API %s', (_, source, count) => {
  expect(lateReads('a.tsx', source)).toHaveLength(count)
})

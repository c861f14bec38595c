// An API object speaks for the account that was signed in when it was read. So a task reads it before it waits for
// anything: afterwards, or in a function that runs only later, it may get that of the next account.
import { parseSync } from 'vite'

const API = /^apiClientProvider$|(Api|Repository|MediaService)Provider$/

/** One line for each API that `source` reads too late. */
export function lateReads(file, source) {
  const problems = []

  function visit(node, task) {
    if (typeof node !== 'object' || node === null) return
    // What is written inside a task or a constructor runs later than its start, and a getter hides when it runs.
    if (/Function/.test(node.type)) task = { isLate: task.isTask, isTask: task.isTask || node.async || task.isMaking }
    if (node.kind === 'get') task = { isTask: true }
    if (node.kind === 'constructor') task = { isMaking: true }
    const { callee, arguments: [read] = [] } = node
    if (task.isLate && callee?.property?.name === 'read' && API.test(read?.name)) {
      const line = source.slice(0, node.start).split('\n').length
      problems.push(`${file}:${line} ${read.name}: an API is read at the start of a task, before any "await"`)
    }
    for (const child of Object.values(node)) visit(child, task)
    if (node.type === 'AwaitExpression') task.isLate = true
  }

  visit(parseSync(file, source).program, {})
  return problems
}

import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, preview, runnerImport } from 'vite'

// A folder of its own, so that several can run side by side.
const outDir = mkdtempSync(join(tmpdir(), 'panel-'))
process.on('exit', () => rmSync(outDir, { recursive: true, force: true }))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit())

await build({ mode: 'demo', logLevel: 'warn', build: { outDir, emptyOutDir: true } })
const server = await preview({ build: { outDir }, preview: { port: 5173 } })
server.printUrls()

const { DEMO_NUMBERS, DEMO_PASSWORD } = (await runnerImport('./server/seeds/account.ts')).module
const { main, ...others } = DEMO_NUMBERS
console.log(`\n  Sign in with ${main}, by the password ${DEMO_PASSWORD} or by SMS code. The codes appear here.`)
console.log('  Any other number makes a new account. These show the other states:')
for (const [state, number] of Object.entries(others)) console.log(`    ${number}  ${state}`)
console.log()

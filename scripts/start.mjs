import { preview } from 'vite'
import { buildDemo, DEMO_NUMBERS, DEMO_PASSWORD } from './built_app.mjs'

const server = await preview({
  build: { outDir: await buildDemo() },
  preview: { port: 5173, host: process.argv.includes('--host') },
})
server.printUrls()

const { main, ...others } = DEMO_NUMBERS
console.log(`\n  Sign in with ${main}, by the password ${DEMO_PASSWORD} or by SMS code. The codes appear here.`)
console.log('  Any other number makes a new account. These show the other states (the newcomer has no password yet):')
for (const [state, number] of Object.entries(others)) console.log(`    ${number}  ${state}`)
console.log()

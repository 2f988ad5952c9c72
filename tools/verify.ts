// Everything that a change has to pass: the static checks side by side, then the unit and the browser tests.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { ensureChromium } from './chromium'

const STATIC_CHECKS = [
  'check:types',
  'check:lint',
  'check:format',
  'check:layers',
  'check:unused',
  'check:texts',
]

/** A script that runs beside others keeps its output to itself unless it fails. */
async function run(script: string, output: 'live' | 'on failure'): Promise<boolean> {
  const started = Date.now()
  const child = spawn(`npm run --silent ${script}`, {
    shell: true,
    stdio: output === 'live' ? 'inherit' : 'pipe',
  })
  const chunks: Buffer[] = []
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (chunk: Buffer) => chunks.push(chunk))
  await once(child, 'close')

  const hasPassed = child.exitCode === 0
  if (!hasPassed) process.stdout.write(Buffer.concat(chunks))
  console.log(`${hasPassed ? 'ok    ' : 'FAILED'} ${script} (${Math.round((Date.now() - started) / 1000)} s)`)
  return hasPassed
}

ensureChromium()

const results = await Promise.all([...STATIC_CHECKS, 'build'].map((script) => run(script, 'on failure')))
results.push(await run('test:unit', 'live'), await run('test:browser', 'live'))

process.exitCode = results.every(Boolean) ? 0 : 1

// Plays members on a bad line until the time is up. `npm run rough -- --seed 7` plays one round again.
import { parseArgs } from 'node:util'
import { chromium } from '@playwright/test'
import { ensureChromium, launchOptions } from '../../tools/chromium'
import { buildDemoClient } from '../../tools/demoClient'
import { play } from './play'

const { values } = parseArgs({
  options: { seed: { type: 'string' }, minutes: { type: 'string' }, works: { type: 'string' } },
})
/**
 * Without a seed the start is drawn from 0 to 999,999; the seeds after it count up from there.
 */
const first = Number(values.seed ?? Math.floor(Math.random() * 1_000_000))
const worksEach = values.works ? Number(values.works) : undefined
/**
 * Without `--minutes` this is the present moment, so the loop in `playOn` ends after one round.
 * With 2 it lies 120,000 ms ahead.
 */
const end = Date.now() + Number(values.minutes ?? 0) * 60_000

/** Whoever plays one round wants to watch it. */
const isSingle = !values.minutes

ensureChromium()
await buildDemoClient('production')
const browser = await chromium.launch(launchOptions())
let next = first
const figures = { rounds: 0, works: 0, disturbed: 0, failed: 0 }

async function playOn(): Promise<void> {
  do {
    // Both loops take from one counter, which goes up before anything is awaited. Starting at 7,
    // they get 7 and 8, and no seed comes twice.
    const round = await play(browser, next++, { worksEach, tell: isSingle ? console.log : undefined })
    figures.rounds++
    figures.works += round.works
    figures.disturbed += round.disturbed
    if (!isSingle) {
      const sum = `${round.works} works, ${round.disturbed} requests disturbed, ${round.differences.length} differences`
      console.log(`Seed ${round.seed}: ${sum}`)
    }
    if (round.differences.length) {
      figures.failed++
      console.log(
        `${isSingle ? '' : `\nSeed ${round.seed}\n\n${round.steps.join('\n')}\n`}\nSeed ${round.seed} differs:\n- ${round.differences.join('\n- ')}`,
      )
    }
  } while (Date.now() < end)
}

// With `--minutes` two rounds run side by side in the same browser.
await Promise.all(Array.from({ length: isSingle ? 1 : 2 }, playOn))
await browser.close()
console.log(
  `\n${figures.rounds} rounds, ${figures.works} works, ${figures.disturbed} requests disturbed, ${figures.failed} rounds with differences`,
)
// Set instead of calling `process.exit`, so that pending output can still be written.
process.exitCode = figures.failed ? 1 : 0

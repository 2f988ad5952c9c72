// Measures the production build as a member with a cheap phone meets it. `npm run bench -- start idle` runs only those.
import { chromium } from '@playwright/test'
import { ensureChromium, launchOptions } from '../tools/chromium'
import { buildClientAndFloor } from './builds'
import type { Benchmark, Figure } from './figure'
import { calendarSteps } from './figures/calendar'
import { chatGrowth, chatListeners, chatTaps } from './figures/chat'
import { dashboard } from './figures/dashboard'
import { idle } from './figures/idle'
import { leaks } from './figures/leaks'
import { openings } from './figures/openings'
import { paging } from './figures/paging'
import { momentsPaging, postTaps } from './figures/posts'
import { start, startTrips } from './figures/start'
import { checklistTap, menuTap, pickerKey, rowTap } from './figures/taps'
import { trips } from './figures/trips'
import { weight } from './figures/weight'
import { Rig } from './rig'
import { toTable } from './table'

/**
 * The keys are what the command line arguments are matched against. Their order is also the order
 * in which the benchmarks run and their figures stand in the table.
 */
const BENCHMARKS: Record<string, Benchmark> = {
  weight,
  start,
  openings,
  trips,
  'start-trips': startTrips,
  'tap-menu': menuTap,
  'tap-row': rowTap,
  'tap-checklist': checklistTap,
  'tap-picker': pickerKey,
  dashboard,
  paging,
  'post-taps': postTaps,
  'moments-paging': momentsPaging,
  'calendar-steps': calendarSteps,
  'chat-taps': chatTaps,
  'chat-growth': chatGrowth,
  'chat-listeners': chatListeners,
  leaks,
  idle,
}

const filters = process.argv.slice(2)
/**
 * An argument matches any part of a name: `start` picks both `start` and `start-trips`, `idle`
 * only `idle`. Without arguments everything runs.
 */
const chosen = Object.entries(BENCHMARKS).filter(
  ([name]) => !filters.length || filters.some((filter) => name.includes(filter)),
)
// Checked ahead of the build, so that a mistyped name ends the run at once.
if (!chosen.length) {
  console.error(`No such benchmark. There are: ${Object.keys(BENCHMARKS).join(', ')}`)
  process.exit(1)
}

ensureChromium()
const builds = await buildClientAndFloor()
const browser = await chromium.launch(launchOptions())
const figures: Figure[] = []

for (const [name, benchmark] of chosen) {
  const started = Date.now()
  // A rig for each benchmark, so that a problem noted during one does not fail the next.
  const rig = new Rig(browser, builds)
  try {
    const measured = await benchmark(rig)
    // Must come before the push: figures taken despite a problem then stay out of the table.
    if (rig.problems.length) throw new Error(rig.problems.join('\n'))
    figures.push(...measured)
    console.log(`measured ${name} (${Math.round((Date.now() - started) / 1000)} s)`)
  } catch (error) {
    // A miss is a result; only what could not be measured fails the run.
    console.error(`FAILED ${name}:`, error)
    // Sets the code without exiting, so the remaining benchmarks still run and the table is still
    // printed.
    process.exitCode = 1
  }
  // Stands after the catch, so the phones and servers of a failed benchmark are closed too before
  // the next one starts.
  await rig.close()
}

await browser.close()
console.log(`\n${toTable(figures)}`)

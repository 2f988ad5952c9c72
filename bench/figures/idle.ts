import type { Benchmark, Figure } from '../figure'
import { instrumentsOf } from '../instruments'
import { logIn } from '../journeys'

/** Long enough to take in what runs once a minute. */
const WATCHED_MS = 60_000
/** By then the phone has also read what the first screen can do without. */
const START_MS = 10_000
/** Within that time the engine follows a collection that it was asked for with another one. */
const ECHO_MS = 30_000

/** With the chat's socket connected. A page that nobody sees should do next to nothing. */
export const idle: Benchmark = async (rig) => {
  const phone = await rig.newPhone()
  const page = await logIn(phone)
  const instruments = await instrumentsOf(page)
  await page.waitForTimeout(START_MS)
  // Otherwise the engine would do it while it is watched: what a start leaves behind is no idling.
  await instruments.memoryAfterCollection()
  await page.waitForTimeout(ECHO_MS)
  await instruments.slowDown()

  async function watch(what: string, limit: number): Promise<Figure> {
    const busy = await instruments.busyTime(() => page.waitForTimeout(WATCHED_MS))
    const detail = `${busy.toFixed(0)} ms in ${WATCHED_MS / 1000} s`
    return {
      label: `Main thread busy while ${what}`,
      value: (100 * busy) / WATCHED_MS,
      limit,
      unit: '%',
      detail,
    }
  }

  const shown = await watch('the home screen idles', 0.5)
  await instruments.hide()
  return [shown, await watch('the page is hidden', 0.1)]
}

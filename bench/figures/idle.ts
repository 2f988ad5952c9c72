import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { logIn } from '../journeys'

/** Long enough to take in what runs once a minute. */
const WATCHED_MS = 60_000

export const idle: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone())
  const instruments = await instrumentsOf(page)
  await instruments.slowDown()
  const busy = await instruments.busyTime(() => page.waitForTimeout(WATCHED_MS))
  const label = 'Main thread busy while the home screen idles'
  const detail = `${busy.toFixed(0)} ms in ${WATCHED_MS / 1000} s`
  return [{ label, value: (100 * busy) / WATCHED_MS, limit: 1, unit: '%', detail }]
}

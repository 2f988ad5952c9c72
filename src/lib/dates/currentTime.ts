import { shallowRef } from 'vue'
import { rootBus } from '../rootBus'

const MINUTE_MS = 60_000

const lastMidnight = () => new Date().setHours(0, 0, 0, 0)
const lastMinute = () => Math.floor(Date.now() / MINUTE_MS)

/** The day that the screens take for today, by its midnight: a device that has travelled has another one, too. */
const shownDay = shallowRef(lastMidnight())
const shownMinute = shallowRef(lastMinute())
const timeOn = (_shown: number) => new Date()

/** The device's clock. What a view or a `computed` makes of it, such as "today", is renewed with each new day. */
export const currentTime = (): Date => timeOn(shownDay.value)

/** The same, renewed with each minute. */
export const currentMinute = (): Date => timeOn(shownMinute.value)

/** A start-up step. Nobody reads a hidden page, and a sleeping device's timers sleep as well. So coming back to the app counts like a new minute. */
export function startDays(): void {
  function renew() {
    shownDay.value = lastMidnight()
    shownMinute.value = lastMinute()
  }
  function tick() {
    if (!document.hidden) renew()
    setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS))
  }
  rootBus.on('readAnew', renew)
  tick()
}

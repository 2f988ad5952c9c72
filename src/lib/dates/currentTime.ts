import { shallowRef } from 'vue'
import { rootBus } from '../rootBus'

const MINUTE_MS = 60_000

const lastMidnight = () => new Date().setHours(0, 0, 0, 0)

/** The day that the screens take for today, by its midnight: a device that has travelled has another one, too. */
const shownDay = shallowRef(lastMidnight())
const timeOn = (_day: number) => new Date()

/** The device's clock. What a view or a `computed` makes of it, such as "today", is renewed with each new day. */
export const currentTime = (): Date => timeOn(shownDay.value)

/** A start-up step. A sleeping device's timers sleep as well, so coming back to the app counts like midnight. */
export function startDays(): void {
  const renew = () => void (shownDay.value = lastMidnight())
  function tick() {
    renew()
    setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS))
  }
  rootBus.on('readAnew', renew)
  tick()
}

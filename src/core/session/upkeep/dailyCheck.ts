import { appEvents } from '@/platform/appEvents'
import { onInit } from '@/platform/onInit'
import { checkSession } from '../detours/homeDetour'
import { userCore } from '../userCore'

const INTERVAL_MS = 60_000

const utcDate = () => new Date().toISOString().slice(0, 10)

/** Reports to the server once on each new day that the app stays open. */
export function startDailyCheck(): void {
  let lastDate = utcDate()

  function check(): void {
    if (utcDate() === lastDate || userCore.isCleared()) return
    lastDate = utcDate()
    void checkSession()
  }

  setInterval(check, INTERVAL_MS)
  onInit.ready(() => appEvents.on('resume', check))
}

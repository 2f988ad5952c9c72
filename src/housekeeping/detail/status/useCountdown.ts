import { computed, onScopeDispose, ref } from 'vue'
import { timeToGo } from '@/core/relativeTime/durations'
import { t } from '@/i18n/lang'

/** Counts down to the moment from which a work may be completed. */
export function useCountdown() {
  const workTimeRemaining = ref(0)
  let workMinEndTime = 0
  let timer: ReturnType<typeof setInterval> | undefined

  // By the clock, because a phone stops its timers while the screen is off.
  function tick(): void {
    workTimeRemaining.value = Math.max(0, Math.round(workMinEndTime - Date.now() / 1000))
    if (!workTimeRemaining.value) clearInterval(timer)
  }

  function restart(seconds: number): void {
    clearInterval(timer)
    workMinEndTime = Date.now() / 1000 + seconds
    timer = setInterval(tick, 1000)
    tick()
  }

  const progressWarning = computed(() => {
    if (!workTimeRemaining.value) return undefined
    const left = timeToGo(new Date(workMinEndTime * 1000), { unit: 'second', step: 1 })
    return t('You can set this task complete %time', 'housekeeping', { '%time': left })
  })

  onScopeDispose(() => clearInterval(timer))
  return { progressWarning, restart }
}

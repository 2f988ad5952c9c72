import { ref, watch } from 'vue'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { disableNotifications } from '@/shell/items/itemRead'

/**
 * Whoever has loaded a routine's work has read its notifications, also if there is none or nothing new. Gives the function
 * through which the work is read.
 */
export function useRoutinesRead(routineIDs: () => readonly number[]) {
  const answers = ref(0)
  // The routines may come after the work.
  watch([answers, () => routineIDs().join()], () => {
    if (answers.value) for (const ID of routineIDs()) disableNotifications('qvRoutine', ID)
  })

  return <Answer>(reading: UpdatingPromise<Answer>): UpdatingPromise<Answer> =>
    reading.map((answer) => {
      if (!reading.isProvisional()) answers.value++
      return answer
    })
}

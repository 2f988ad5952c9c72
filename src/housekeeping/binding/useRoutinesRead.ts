import { ref, watch } from 'vue'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import { disableNotifications } from '@/shell/items/itemRead'
import { typeOf } from '@/shell/items/itemRef'

/**
 * Whoever has loaded a routine's work has read its notifications, also if there is none or nothing new. Gives the function
 * through which the work is read. In the `background` the member has not asked for it.
 */
export function useRoutinesRead(routineIDs: () => readonly number[]) {
  const answers = ref(0)
  // The routines may come after the work.
  watch([answers, () => routineIDs().join()], () => {
    if (answers.value) for (const ID of routineIDs()) disableNotifications('qvRoutine', ID)
  })

  // They are also read by whoever taps one of them while the work is on show.
  rootBus.on('openingActivity', (_, item) => {
    if (typeOf(item) === 'qvRoutine') answers.value++
  })

  return <Answer>(reading: UpdatingPromise<Answer>, { background = false } = {}): UpdatingPromise<Answer> =>
    reading.map((answer) => {
      if (!reading.isProvisional() && !background) answers.value++
      return answer
    })
}

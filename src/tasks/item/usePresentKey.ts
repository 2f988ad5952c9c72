import { shallowRef, watch, type ShallowRef } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { paramsOf } from '@/core/navigation/routeParams'
import { toNumber } from '@/lib/wire'
import type { TaskKey } from './taskRecord'

/**
 * What an open entry is named by. Write its present day into it with each read: the address follows, be it that of the entry's page
 * or of a list that shows it in place.
 */
export function usePresentKey(asked: TaskKey): ShallowRef<TaskKey> {
  const key = shallowRef(asked)
  watch(key, ({ taskID, dayID }, before) => {
    const address = appHistory.present()
    const named = paramsOf(address)
    // Day 0 stands for any, and so stays.
    if (!before.dayID || before.dayID === dayID) return
    if (toNumber(named.taskID) !== taskID || toNumber(named.dayID) !== before.dayID) return
    const day = { dayID: String(dayID) }
    if ('dayID' in address.params) appHistory.noteForReturn({}, day)
    else appHistory.noteForReturn(day)
  })
  return key
}

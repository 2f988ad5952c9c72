import { shallowRef, watch } from 'vue'
import { ajax } from '@/core/http/ajax'
import { roomLocations } from '@/core/reference/roomLocations'
import type { TaskRecord } from '../item/taskRecord'
import { entriesOf, type ListingAnswer } from '../item/tasksApi'

/** The other open repair orders at a repair order's place. The whole building is no such place. */
export function useOpenRepairs(item: () => TaskRecord) {
  const proposals = shallowRef<TaskRecord[]>([])
  let isAsking = false

  function placeOf({ type, locationID }: TaskRecord): number {
    const node = type === 'REPAIR' && locationID ? roomLocations.find(locationID) : null
    return node && node.level !== 1 ? locationID : 0
  }

  async function ask(locationID: number): Promise<void> {
    isAsking = true
    // The hint is a courtesy, so a failure passes without a word.
    const answer = await ajax<ListingAnswer>('tasks2/repairs.json')
      .post({ filter: 'all', locationID, showDone: '0', sort: 'createTimeDesc' })
      .catch(() => ({}))
    isAsking = false
    proposals.value = (entriesOf(answer) ?? []).filter(({ taskID }) => taskID !== item().taskID)
  }

  watch(
    [item, () => placeOf(item())],
    ([, locationID]) => {
      if (!locationID) proposals.value = []
      else if (!isAsking) void ask(locationID)
    },
    { immediate: true },
  )

  return proposals
}

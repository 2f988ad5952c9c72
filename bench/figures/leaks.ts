import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { awaitTaskDetail, backToTaskList, logIn, openTaskList, taskRows } from '../journeys'
import { repeat } from '../statistics'

const ROWS_VISITED = 5

const inMiB = (bytes: number) => `${(bytes / 2 ** 20).toFixed(1)} MiB`

/** At full speed: a slow CPU would only make it take longer. */
export const leaks: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone({ items: 200 }))
  const instruments = await instrumentsOf(page)
  await openTaskList(page, '/tasks')

  async function memoryAfter(rounds: number) {
    await repeat(rounds, async (round) => {
      await taskRows(page)
        .nth(round % ROWS_VISITED)
        .tap()
      await awaitTaskDetail(page)
      await backToTaskList(page)
    })
    return instruments.memoryAfterCollection()
  }

  const early = await memoryAfter(20)
  const late = await memoryAfter(180)
  return [
    {
      label: 'Heap after 200 rounds of list, detail and back, against 20',
      value: late.heapBytes / early.heapBytes,
      limit: 1.15,
      unit: 'x',
      detail: `${inMiB(late.heapBytes)} / ${inMiB(early.heapBytes)}`,
    },
    {
      label: 'Listeners after those 200 rounds, against 20',
      value: late.listeners / early.listeners,
      limit: 1.15,
      unit: 'x',
      detail: `${late.listeners} / ${early.listeners}`,
    },
  ]
}

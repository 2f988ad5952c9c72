import type { Benchmark, Figure } from '../figure'
import { instrumentsOf } from '../instruments'
import { awaitTaskDetail, backToTaskList, logIn, openTaskList, taskRows } from '../journeys'
import type { Rig } from '../rig'
import { repeat } from '../statistics'

const ROWS_VISITED = 5
const FIRST_ROUNDS = 20
const FURTHER_ROUNDS = 180
const LIMIT = 1.15

const inMiB = (bytes: number) => `${(bytes / 2 ** 20).toFixed(1)} MiB`

/** The memory after the first rounds and after all. At full speed: a slow CPU would only make it take longer. */
async function measure(rig: Rig, roundsPerCollection: number) {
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

  const early = await memoryAfter(FIRST_ROUNDS)
  let late = early
  for (let done = 0; done < FURTHER_ROUNDS; done += roundsPerCollection) {
    late = await memoryAfter(roundsPerCollection)
  }
  await page.close()
  return { early, late }
}

function heapFigure(label: string, { early, late }: Awaited<ReturnType<typeof measure>>): Figure {
  const detail = `${inMiB(late.heapBytes)} / ${inMiB(early.heapBytes)}`
  return { label, value: late.heapBytes / early.heapBytes, limit: LIMIT, unit: 'x', detail }
}

/**
 * Vue's weak tables keep the room that they needed between two collections, so the first heap figure varies with
 * when the engine happens to collect. The second gives both sides the same interval, and is steady.
 */
export const leaks: Benchmark = async (rig) => {
  const untended = await measure(rig, FURTHER_ROUNDS)
  const tended = await measure(rig, FIRST_ROUNDS)
  const { early, late } = untended
  return [
    heapFigure('Heap after 200 rounds of list, detail and back, against 20', untended),
    heapFigure('The same with a collection every 20 rounds', tended),
    {
      label: 'Listeners after those 200 rounds, against 20',
      value: late.listeners / early.listeners,
      limit: LIMIT,
      unit: 'x',
      detail: `${late.listeners} / ${early.listeners}`,
    },
  ]
}

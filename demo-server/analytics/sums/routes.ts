/*
 * Answers requests for sums over a period by joining two sources: housekeeping figures from sumsOf
 * and task figures counted from the task lists. The requested keys steer the work, since they
 * decide which task types are counted and which figures remain in the answer.
 */
import type { Api, Call } from '../../api'
import type { Fields } from '../../fields'
import type { Demo } from '../../state'
import { countedTasks, doneTimeOf, type Span } from '../counting'
import { membersWithSums, sumsOf } from './daySums'
import { addUp, type Figures } from './workFigures'

/** These are kept for each member too, so that a single zub shows who did what. */
const BY_MEMBER =
  /^((qv|insp)_(avgTime_(sum|count)_in_progress|(sum|count)TimeBetweenRooms)|credits_.+|label_.+)$/

/**
 * The first group is the task type: 'REPAIR_done_total' yields 'REPAIR'.
 */
const TASK_FIGURE = /^(.+)_(created|done|resolutionTime)_total$/

/**
 * The maxDate itself still counts, so the excluded end lies one second after it.
 */
export const spanOfSums = (body: Fields): Span => ({
  from: body.number('minDate'),
  to: body.number('maxDate') + 1,
})

function taskFigures(demo: Demo, call: Call, zubID: number, type: string, span: Span): Figures {
  const tasks = countedTasks(demo, { ...call, body: call.body.with({ zubID, type }) }, span)
  // Only finished tasks add an effort, of at least 60 seconds: one done after 30 counts as 60. The
  // minimum also catches a repeating task finished before its day began, whose difference would be
  // negative.
  const efforts = tasks.flatMap((task) => {
    const doneTime = doneTimeOf(task, call.userID)
    return doneTime ? Math.max(doneTime - task.createTime, 60) : []
  })
  return {
    [`${type}_created_total`]: tasks.length,
    [`${type}_done_total`]: efforts.length,
    [`${type}_resolutionTime_total`]: efforts.reduce((sum, effort) => sum + effort, 0),
  }
}

const asked = (figures: Figures, keys: readonly string[]): Figures =>
  Object.fromEntries(Object.entries(figures).filter(([key]) => keys.includes(key)))

/** The zub's sums under these keys. What it has no figures for is left out. */
export function zubFigures(
  demo: Demo,
  call: Call,
  zubID: number,
  span: Span,
  keys: readonly string[],
): Figures {
  // A set, so that asking for created and done of one type counts its tasks once.
  const taskTypes = new Set(keys.flatMap((key) => TASK_FIGURE.exec(key)?.[1] ?? []))
  const ofTasks = [...taskTypes].map((type) => taskFigures(demo, call, zubID, type, span))
  return asked(addUp([sumsOf(demo, zubID, span), ...ofTasks]), keys)
}

/** Summed daily statistics: by zub, in one sum, or for a single zub by member. */
export function sumRoutes(api: Api): void {
  const { demo } = api

  api.post('qvStatistic/getStatistics', (call) => {
    const { body } = call
    const zubIDs = body.numbers('zubs')
    const keys = body.list('types').map(String)
    const span = spanOfSums(body)
    const ofZub = (zubID: number) => zubFigures(demo, call, zubID, span, keys)

    const [only] = zubIDs
    // Without groupZubs all zubs fall into one sum. Rows by member need a single zub and only keys
    // that BY_MEMBER allows; otherwise the rows are by zub.
    if (!body.flag('groupZubs')) return { success: true, result: addUp(zubIDs.map(ofZub)) }
    if (only && zubIDs.length === 1 && keys.every((key) => BY_MEMBER.test(key))) {
      const members = membersWithSums(demo, only)
      const rows = members.map((ID) => [ID, asked(sumsOf(demo, only, span, ID), keys)] as const)
      return { success: true, result: { [only]: Object.fromEntries(rows) } }
    }
    return { success: true, result: Object.fromEntries(zubIDs.map((ID) => [ID, ofZub(ID)])) }
  })
}

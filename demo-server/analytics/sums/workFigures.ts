/*
 * Turns one housekeeping work into a flat record of named numbers and adds such records up key by
 * key. The two parts fit together because a key that is missing from a record counts as 0, so a
 * figure that does not apply to a work can simply be left out. Averages are not worked out here:
 * their sums and counts stay apart, since only those can be added over many works.
 */
import type { DemoWork } from '../../housekeeping/model'
import { isFinished } from '../../housekeeping/stateMachine'
import { HOUR } from '../../clock'

export type Figures = Record<string, number>

/**
 * An empty list gives an empty record. {a: 1} and {a: 2, b: 3} give {a: 3, b: 3}.
 */
export function addUp(parts: readonly Figures[]): Figures {
  const sums: Figures = {}
  for (const part of parts) {
    for (const [key, value] of Object.entries(part)) sums[key] = (sums[key] ?? 0) + value
  }
  return sums
}

const MINUTE = 60
const WAY_TO_NEXT_ROOM = 4 * MINUTE
/** Of a hundred checked points, how many were right; by the room. */
const ACCURACY = [100, 100, 90, 100, 80, 100, 90, 100, 70, 100]

function begunAt({ changes }: DemoWork): number | undefined {
  return changes.findLast(({ newStatus }) => newStatus === 'in_progress')?.createTime
}

/**
 * A change to `abort` gives no finishing time. Where there is no other finishing change,
 * `figuresOf` falls back on the beginning and counts 0 seconds.
 */
function finishedAt({ changes }: DemoWork): number | undefined {
  return changes.find(({ newStatus }) => newStatus !== 'abort' && isFinished(newStatus))?.createTime
}

/** What one work adds to the figures of its day, under the names that the server has for them. */
export function figuresOf(work: DemoWork, labelNames: ReadonlyMap<number, string>): Figures {
  const { credits, entries, workStatus, previous, day } = work
  const isInspection = work.routine.type === 'inspection'
  const p = isInspection ? 'insp' : 'qv'
  const isDone = isFinished(workStatus)
  const isAssigned = work.userID > 0
  const isDnd = workStatus === 'delay'
  const conditions = entries.map(({ condition }) => condition)
  // A checkout outranks a stay. With neither, the empty string is falsy, and the spread that
  // depends on `kind` below adds no keys.
  const kind = conditions.includes('checkout') ? 'checkout' : conditions.includes('stay') ? 'stay' : ''
  const begun = begunAt(work)
  // In seconds: begun at 1000 and finished at 2800 gives 1800. It is undefined, not 0, for a work
  // that never began, so that such a work does not enter the count of an average.
  const spent = isDone && begun ? (finishedAt(work) ?? begun) - begun : undefined
  const waited = begun && previous ? begun - (finishedAt(previous) ?? begun) : undefined
  const count = (condition: boolean) => (condition ? 1 : 0)

  // In the time from assignment to done, `begun` plus `spent` is the finishing time, and the clock
  // starts seven hours after `day`. The accuracy follows from the room alone and so stays the same
  // between requests: objID 14 has index 4 and counts under 80. A label that stands on several
  // entries gets the credits once, as equal keys collapse in `fromEntries`.
  return {
    [`${p}_total_work`]: 1,
    [`${p}_sumAssignedWorks`]: count(isAssigned),
    [`${p}_countDone`]: count(isDone),
    [`${p}_countNotDone`]: count(!isDone),
    [`${p}_countDelay`]: count(isDnd),
    [`${p}_countReworks`]: count(work.changes.some(({ newStatus }) => newStatus === 'rework')),
    [`${p}_previousDayWork_count_planned`]: 0,
    [`${p}_previousDayWork_count_assigned`]: 0,
    [`${p}_previousDayWork_count_done`]: 0,
    [`${p}_dndWork_count_done`]: count(isDnd && isDone),
    [`${p}_routineDetails_sum_planned`]: credits,
    [`${p}_routineDetails_sum_assigned`]: isAssigned ? credits : 0,
    [`${p}_routineDetails_sum_done`]: isDone ? credits : 0,
    credits_allWork_sum: credits,
    credits_completedWork_sum: isDone ? credits : 0,
    ...(kind && {
      [`${p}_${kind}Work_count_planned`]: 1,
      [`${p}_${kind}Work_count_assigned`]: count(isAssigned),
      [`${p}_${kind}Work_count_done`]: count(isDone),
    }),
    ...(spent !== undefined && {
      [`${p}_totalTime_in_progress`]: spent,
      [`${p}_total_in_progress`]: 1,
      [`${p}_avgTime_sum_in_progress`]: spent,
      [`${p}_avgTime_count_in_progress`]: 1,
      [`${p}_avgTime_${kind}_sum_in_progress`]: spent,
      [`${p}_avgTime_${kind}_count_in_progress`]: 1,
      [`${p}_sumTimeBetweenRooms`]: WAY_TO_NEXT_ROOM,
      [`${p}_countTimeBetweenRooms`]: 1,
      [`${p}_avgTime_fromAssignmentToDone_sum`]: (begun ?? 0) + spent - day - 7 * HOUR,
      [`${p}_avgTime_fromAssignmentToDone_count`]: 1,
    }),
    ...(isInspection
      ? {
          ...(waited !== undefined && { insp_totalTime_open: waited, insp_total_open: 1 }),
          ...(isDone && {
            numInspectedRooms: 1,
            [`insp_AccuracyRate_${ACCURACY[work.unit.objID % ACCURACY.length]}`]: 1,
          }),
        }
      : {
          numCheckout: count(conditions.includes('checkout')),
          numStay: count(conditions.includes('stay')),
          numCheckin: count(conditions.includes('checkin')),
          numCleanRooms: count(isDone),
          ...(kind === 'checkout' &&
            begun && {
              qv_avgTime_checkout_sum_open: 45 * MINUTE,
              qv_avgTime_checkout_count_open: 1,
            }),
        }),
    ...Object.fromEntries(
      entries
        .flatMap(({ labelIDs }) => labelIDs)
        .map((ID) => [`label_${labelNames.get(ID) ?? ''}_credits_sum`, credits]),
    ),
  }
}

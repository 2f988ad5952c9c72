/*
 * Answers the statistic and export requests for tasks. In each handler `countedTasks` picks the
 * tasks for the call and a time span, which arrives either as texts or as seconds, and the rest
 * groups them by node, typed text, period, hour, priority or state. Done times and states are
 * asked for with the user's ID, so they are figures as that user sees them. Stored times are in
 * seconds and are multiplied by 1000 wherever a `Date` is made.
 */
import type { Api, Call } from '../api'
import { HOUR } from '../clock'
import { referenceOf } from '../reference/seed'
import { flatten, pathTo, type DemoForest } from '../reference/tree'
import type { Demo } from '../state'
import { categoryForest } from '../tasks/names'
import { stateOf } from '../tasks/states'
import type { DemoTask, TaskState } from '../tasks/task'
import { countBy, countedTasks, doneTimeOf, spanOfSeconds, spanOfTexts } from './counting'

const two = (value: number) => String(value).padStart(2, '0')

/** The ISO week, with a leading zero, and the year of the day itself. */
function weekName(date: Date): string {
  // The Thursday decides to which year an ISO week belongs. The remainder makes Monday 0 and
  // Sunday 6, so a Monday moves three days ahead and a Sunday three days back.
  const thursday = new Date(
    date.getFullYear(),
    date.getMonth(),
    date.getDate() + 3 - ((date.getDay() + 6) % 7),
  )
  const firstDay = new Date(thursday.getFullYear(), 0, 1)
  // Both times are local midnights, and a change to summer time puts their distance an hour off
  // whole days; the inner rounding removes that. A Thursday ten days after the first of January
  // gives 10 / 7, floored to 1, and thus week 2.
  const week = Math.floor(Math.round((thursday.getTime() - firstDay.getTime()) / 86_400_000) / 7) + 1
  return `${two(week)}.${date.getFullYear()}`
}

/**
 * The keys are the values that `groupBy` may have in getCompareCountForDoneTasks, so a new period
 * has to be added in both places.
 */
export const PERIOD_NAMES = {
  day: (date: Date) => `${two(date.getDate())}.${two(date.getMonth() + 1)}.${date.getFullYear()}`,
  week: weekName,
  month: (date: Date) => `${two(date.getMonth() + 1)}.${date.getFullYear()}`,
  year: (date: Date) => String(date.getFullYear()),
}

/**
 * The hour in the time zone of the server, as two digits such as "07".
 */
const hourOf = (time: number) => two(new Date(time * 1000).getHours())

/**
 * From the lowest up: the position plus one is sent as the rank, so `low` is 1 and `max` is 4.
 */
const PRIORITIES = ['low', 'normal', 'high', 'max']

/**
 * The order here is the order of the rows that getTmStates sends.
 */
const STATES: [state: TaskState, label: string, color: string][] = [
  ['inDispatch', 'To distribute', '#8464b8'],
  ['pending', 'Not accepted', '#c9504d'],
  ['inProgress', 'Open', '#e08a2e'],
  ['inProcess', 'In progress', '#3b76c4'],
  ['inEvaluation', 'To be approved', '#2a9aa8'],
  ['done', 'Done', '#3f9b6b'],
  ['discarded', 'Discarded', '#7d8794'],
]

/**
 * The limits are cumulative: a task done after three hours counts for 4 and for every larger
 * limit.
 */
const DONE_AFTER_HOURS = [1, 2, 4, 8, 12, 24, 48, 72, 168]

/** The server writes an empty map as a list. */
const orEmptyList = (counts: Record<string, number>) => (Object.keys(counts).length ? counts : [])

/**
 * Tells where a task hangs in a tree and what was typed in besides. Through it the two counting
 * functions below serve locations and categories alike.
 */
type Place = (task: DemoTask) => { forest: DemoForest; ID: number; extra: string }

const byLocation =
  (demo: Demo): Place =>
  ({ locationID, locExtra }) => ({ forest: referenceOf(demo).locations, ID: locationID, extra: locExtra })

/**
 * Unlike the locations, the forest depends on the task here.
 */
const byCategory =
  (demo: Demo): Place =>
  (task) => ({ forest: categoryForest(demo, task), ID: task.categoryID, extra: task.catExtra })

/** Each node at which items were entered; the root stands for what was typed in. */
function nodeCounts(tasks: DemoTask[], placeOf: Place, nameField: string) {
  // The forest of the first task gives the names for all of them, so the tasks passed in should
  // share one. An ID that is not in it gets an empty name, and without tasks the result is an
  // empty list.
  const forest = tasks[0] && placeOf(tasks[0]).forest
  const names = new Map([...(forest?.values() ?? [])].flatMap(flatten).map(({ ID, name }) => [ID, name]))
  // The IDs become texts as keys of the counts, hence the `Number(ID)` when the name is looked up.
  const counts = countBy(tasks, (task) => String(placeOf(task).ID))
  return Object.entries(counts)
    .sort(([, a], [, b]) => b - a)
    .map(([ID, count]) => ({ ID, count: String(count), [nameField]: names.get(Number(ID)) ?? '' }))
}

function typedCounts(tasks: DemoTask[], placeOf: Place, nameField: string) {
  const typed = tasks.flatMap((task) => {
    const { forest, ID, extra } = placeOf(task)
    // A path of fewer than two nodes means that the task sits at the root or at no known node.
    // Typed text on a deeper node is left out.
    return extra && pathTo(forest, ID).length < 2 ? extra : []
  })
  return Object.entries(countBy(typed, (text) => text))
    .sort(([, a], [, b]) => b - a)
    .map(([name, count]) => ({ ID: null, count, [nameField]: name }))
}

function countRoutes(api: Api): void {
  const { demo } = api
  const counted = (call: Call) => countedTasks(demo, call, spanOfTexts(call.body))
  const [location, category] = [byLocation(demo), byCategory(demo)]

  api.post('tmStatistic/locationCountExport', (call) => ({
    res: nodeCounts(counted(call), location, 'locationName'),
  }))
  api.post('tmStatistic/manualLocationsExport', (call) => ({
    res: typedCounts(counted(call), location, 'locationName'),
  }))
  // Both names lead to the same counts by category; only the paths differ, such as
  // manualTypesExport and manualTreesExport.
  for (const tree of ['type', 'tree']) {
    const manual = `manual${tree === 'type' ? 'Types' : 'Trees'}Export`
    api.post(`tmStatistic/${tree}CountExport`, (call) => ({
      res: nodeCounts(counted(call), category, 'categoryTypeName'),
    }))
    api.post(`tmStatistic/${manual}`, (call) => ({
      res: typedCounts(counted(call), category, 'categoryTypeName'),
    }))
    api.post(`tmExport/${manual}`, (call) => {
      const { body } = call
      // In this request `type` tells places from categories, and the item type comes as
      // `itemType`. The call handed on therefore carries a body with `type` replaced, while the
      // check for places below has to read the original one.
      const items = countedTasks(
        demo,
        { ...call, body: body.with({ type: body.text('itemType') }) },
        spanOfTexts(body),
      )
      const isOfPlaces = body.text('type') === 'location'
      const rows = typedCounts(items, isOfPlaces ? location : category, 'name')
      // Quotes within a name are doubled, as CSV asks for: Room "A", typed twice, becomes "Room
      // ""A""";2.
      const lines = rows.map(({ name, count }) => `"${String(name).replaceAll('"', '""')}";${String(count)}`)
      return { csv: ['"Name";"Count"', ...lines].join('\r\n') }
    })
  }
}

function timeRoutes(api: Api): void {
  const { demo } = api

  api.post('tmStatistic/getCompareCountForDoneTasks', (call) => {
    const { body, userID } = call
    const tasks = countedTasks(demo, call, spanOfSeconds(body))
    const nameOf = PERIOD_NAMES[body.oneOf('groupBy', ['day', 'week', 'month', 'year'])]
    const named = (time: number) => nameOf(new Date(time * 1000))
    // Tasks that this user does not see as done fall out here, because an empty list adds nothing
    // to a `flatMap`.
    const doneTimes = tasks.flatMap((task) => doneTimeOf(task, userID) ?? [])
    const discarded = tasks.filter((task) => stateOf(task, userID) === 'discarded')
    // Created and discarded tasks count in the period of their creation, done ones in the period
    // of their completion. A task created on Monday and done on Tuesday thus appears under two
    // different days.
    return {
      statsCreated: orEmptyList(countBy(tasks, ({ createTime }) => named(createTime))),
      statsDone: orEmptyList(countBy(doneTimes, named)),
      statsDiscarded: orEmptyList(countBy(discarded, ({ createTime }) => named(createTime))),
    }
  })

  // Adds up the same hour over all days of the span. Three routes share it and differ only in
  // which half they send and under what name.
  const hours = (call: Call) => {
    const tasks = countedTasks(demo, call, spanOfTexts(call.body))
    const doneTimes = tasks.flatMap((task) => doneTimeOf(task, call.userID) ?? [])
    return {
      created: orEmptyList(countBy(tasks, ({ createTime }) => hourOf(createTime))),
      done: orEmptyList(countBy(doneTimes, hourOf)),
    }
  }
  api.post('tmStatistic/createDoneHoursOfDay', (call) => {
    const { created, done } = hours(call)
    return { statsCreated: created, statsDone: done }
  })
  api.post('tmStatistic/createHoursExport', (call) => ({ stats: hours(call).created }))
  api.post('tmStatistic/doneByTime', (call) => ({ stats: hours(call).done }))

  api.post('tmStatistic/doneTimePercent', (call) => {
    const tasks = countedTasks(demo, call, spanOfTexts(call.body))
    // An unfinished task gets an infinite effort: it lies within no limit but still counts in the
    // total. With efforts of 1, 3 and 30 hours and one open task, 4 hours gives 50 percent and 48
    // hours gives 75.
    const efforts = tasks.map((task) => (doneTimeOf(task, call.userID) ?? Infinity) - task.createTime)
    const within = (count: number) => efforts.filter((effort) => effort <= count * HOUR).length
    return {
      doneAfterTime: tasks.length
        ? DONE_AFTER_HOURS.map((timeInHours) => ({
            timeInHours,
            donePercent: Math.round((within(timeInHours) / tasks.length) * 100),
          }))
        : [],
    }
  })
}

function stateRoutes(api: Api): void {
  const { demo } = api

  api.post('tmStatistic/repairsByPriority', (call) => {
    const tasks = countedTasks(demo, call, spanOfTexts(call.body))
    const res = PRIORITIES.flatMap((priority, index) => {
      const ofPriority = tasks.filter((task) => task.priority === priority)
      const efforts = ofPriority.flatMap((task) => {
        const doneTime = doneTimeOf(task, call.userID)
        return doneTime ? doneTime - task.createTime : []
      })
      // The divisor 1 for an empty list makes the average 0 instead of NaN. Efforts of two and
      // five hours average 3.5 and are sent as 4.
      const average = efforts.reduce((sum, effort) => sum + effort, 0) / (efforts.length || 1) / HOUR
      return {
        priority,
        Priorität: index + 1,
        createdCount: ofPriority.length,
        doneCount: efforts.length,
        hoursUntilDone: Math.round(average),
      }
    })
    // A priority without tasks still has its row of zeros, but with no tasks at all the list is
    // empty.
    return { res: tasks.length ? res : [] }
  })

  api.post('tmStatistic/getTmStates', (call) => {
    const { body, userID } = call
    // `hideDone` hides the discarded tasks as well.
    const hidden = [
      ...(body.flag('hideDone') ? ['done', 'discarded'] : []),
      ...(body.flag('hideInDispatch') ? ['inDispatch'] : []),
    ]
    const states = countedTasks(demo, call, spanOfSeconds(body))
      .map((task) => stateOf(task, userID))
      .filter((state) => !hidden.includes(state))
    const counts = countBy(states, (state) => state)
    // A hidden state keeps its row with the value 0, and `center` counts only the tasks that are
    // not hidden.
    const data = STATES.map(([state, label, color]) => ({ state, label, color, value: counts[state] ?? 0 }))
    return { data: states.length ? data : [], center: String(states.length) }
  })
}

/** All figures are counted from the stored items at the moment of the request. */
export function taskStatisticRoutes(api: Api): void {
  countRoutes(api)
  timeRoutes(api)
  stateRoutes(api)
}

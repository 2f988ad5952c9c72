/*
 * Serves the analytics screens: clusters of zubs, activity counts, task statistics and exports.
 * Clusters can be changed and live in the state behind clustersOf, while activity is computed from
 * member IDs and so needs no storage. Both exports go through linesOf, which picks the wanted
 * columns, asks zubFigures for a zub's figures once per row and has cellOf turn them into text.
 * The exports differ only in how they join the cells and send the result.
 */
import type { Api, Call } from '../api'
import { DAY, now } from '../clock'
import { answerable, answersOf, checklistOf } from '../checklists/store'
import type { Fields } from '../fields'
import { pdf } from '../files/pdf'
import { hotelOf, membersOfZub, zubOf } from '../hotel/hotel'
import { USER, ZUB } from '../hotel/ids'
import { badRequest, refuse } from '../refusals'
import { defineState, type Demo } from '../state'
import { tasksOf } from '../tasks/store'
import { TASK_KINDS, type DemoTask } from '../tasks/task'
import { asEntered, countedTasks } from './counting'
import { spanOfSums, zubFigures } from './sums/routes'
import type { Figures } from './sums/workFigures'

interface Cluster {
  ID: number
  name: string
  zubs: number[]
  /** Ticked tools by member and by group. */
  users: Record<string, unknown>
  groups: Record<string, unknown>
}

/**
 * The list sits inside an object so that handlers can put a new array in its place while the state
 * stays the same object.
 */
const clustersOf = defineState((): { list: Cluster[] } => ({
  list: [
    {
      ID: 1,
      name: 'City and coast',
      zubs: [ZUB.city, ZUB.resort],
      users: { [USER.manager]: ['housekeeping'] },
      groups: {},
    },
    { ID: 2, name: 'Coast', zubs: [ZUB.resort], users: {}, groups: {} },
  ],
}))

/** The server writes an empty map as a list. */
const orEmptyList = (map: Record<string, unknown>) => (Object.keys(map).length ? map : [])

function clusterRoutes(api: Api): void {
  const { demo } = api
  const nameOf = (zubID: number) => hotelOf(demo).zubs.find(({ ID }) => ID === zubID)?.name

  api.get('admin/hotelConnect/getMembers', ({ zubID }) => ({
    members: [
      ...hotelOf(demo)
        .zubs.filter(({ ID }) => ID !== zubID)
        .map(({ ID, name }) => ({ ID: String(ID), name, isMember: true })),
      { ID: '90', name: 'Gasthof Seeblick', isMember: false },
    ],
  }))

  api.get('analytics/areas.json', () => ({
    areas: clustersOf(demo).list.map(({ users, groups, zubs, ...area }) => ({
      ...area,
      zubs: zubs.map((ID) => ({ ID: String(ID), name: nameOf(ID) })),
      users: orEmptyList(users),
      groups: orEmptyList(groups),
    })),
  }))

  api.post('analytics/areaSave', ({ body }) => {
    const state = clustersOf(demo)
    // A missing or zero areaID means a new cluster: with 1 and 2 taken, it gets 3. The 0 inside
    // Math.max makes the first ID 1 when the list is empty, where the maximum would otherwise be
    // -Infinity.
    const ID = body.number('areaID', 0) || Math.max(0, ...state.list.map((cluster) => cluster.ID)) + 1
    const fields = { name: body.text('name'), zubs: body.numbers('zubs') }
    const cluster = { ID, ...fields, users: body.record('users').raw, groups: body.record('groups').raw }
    // Taking out the old entry and adding the new one covers both change and creation; sorting
    // puts a changed cluster back in its place.
    state.list = [...state.list.filter((other) => other.ID !== ID), cluster].sort((a, b) => a.ID - b.ID)
    return { success: true }
  })

  api.post('analytics/areaDelete', ({ body }) => {
    const state = clustersOf(demo)
    const rest = state.list.filter(({ ID }) => ID !== body.number('areaID'))
    // The same length means that no cluster had this ID.
    if (rest.length === state.list.length) refuse('cluster not found')
    state.list = rest
    return { success: true }
  })
}

/** When each member last used the app. Every third one has been away for a while. */
const lastSeen = (ID: number) => now() - (ID % 3 ? ID % 6 : 5 + (ID % 40)) * DAY

/** How many members there are, and how many of them used the app ever, in the last 30 days and in the last 7. */
function activityIn(demo: Demo, zubID: number): number[] {
  const members = membersOfZub(demo, zubID)
  // Member 12 is divisible by 3 and was last seen 5 + 12 = 17 days ago, so it counts for 30 days
  // but not for 7. Member 10 was seen 10 % 6 = 4 days ago and counts for both. The longest absence
  // is 44 days, so 365 takes in everyone.
  const within = (days: number) => members.filter(({ ID }) => lastSeen(ID) >= now() - days * DAY).length
  return [members.length, within(365), within(30), within(7)]
}

function activityRoutes(api: Api): void {
  for (const path of ['analytics/getActiveUsers', 'analytics/getActiveDevices']) {
    api.post(path, ({ body }) => ({
      result: Object.fromEntries(
        body.numbers('zubs').map((zubID) => [zubID, activityIn(api.demo, zubID).map(String)]),
      ),
    }))
  }

  api.post('tasks2/getStatistics', (call) => {
    const { body } = call
    // The call is repeated for each zub, with its zubID put into the body, while the span stays
    // that of the whole request.
    const tasks = body
      .numbers('zubs')
      .flatMap((zubID) =>
        countedTasks(api.demo, { ...call, body: body.with({ zubID, type: 'TASKS' }) }, spanOfSums(body)),
      )
    const groups = new Map<
      number,
      { taskID: string; zubID: string; title: string; total: number; done: number }
    >()
    for (const task of tasks) {
      const checklist = checklistOf(api.demo, task.checklistID)
      if (!checklist) continue
      const { taskID, zubID, title } = task
      // Tasks with the same taskID add up in one row, which keeps the title and zub of the first.
      const group = groups.get(taskID) ?? {
        taskID: String(taskID),
        zubID: String(zubID),
        title,
        total: 0,
        done: 0,
      }
      // Each recipient may have to answer it.
      const lists = task.options.finishType === 'all' ? task.recipients.length : 1
      // With 4 points to answer and 3 recipients, finishType all makes 12; any other makes 4.
      group.total += answerable(checklist).length * lists
      group.done += answersOf(api.demo, checklist, task).filter(({ state }) => state === 'done').length
      groups.set(taskID, group)
    }
    const isPending = (task: DemoTask) => asEntered(task).createTime > now()
    const pending = tasksOf(api.demo).filter((task) => TASK_KINDS.includes(task.type) && isPending(task))
    return { result: [...groups.values()], pendingScheduled: pending.length }
  })
}

/**
 * Takes the figures of a column's first two keys; a missing one becomes NaN. 7200 and 4 give 30 as
 * averageTimeInMinutes, 8 and 6 give 75 as percent, and 45 over 30 days gives 1.5 unless
 * forceTotal asks for the total.
 */
function cellOf(column: Fields, figures: Figures, days: number): string {
  const [first = NaN, second = NaN] = column.list('keys').map((key) => figures[String(key)] ?? NaN)
  const formula = column.text('formula', '')
  const value =
    formula === 'averageTimeInMinutes'
      ? first / second / 60
      : formula === 'percent'
        ? (second / first) * 100
        : formula.startsWith('avgOverDays') && !column.flag('forceTotal')
          ? first / days
          : first
  // NaN and the result of a division by zero become a dash; other values keep at most one decimal,
  // so 33.33 gives 33.3.
  return Number.isFinite(value) ? String(Math.round(value * 10) / 10) : '-'
}

function exportRoutes(api: Api): void {
  const { demo } = api

  function linesOf(call: Call): string[][] {
    const params = call.body.record('reportParams')
    const wanted = call.body.numbers('reportColumns')
    if (!wanted.length) badRequest('reportColumns must not be empty')
    // The columns keep the order of statOptions, not that of reportColumns.
    const columns = params
      .records('statOptions')
      .filter((column) => wanted.includes(column.number('uniqueId')))
    const secondsOf = (name: string) => new Date(params.text(name)).getTime() / 1000
    const isActivity = params.text('selectedTool') === 'member'
    // The activity report looks back from now and needs no span. Otherwise a second is added, so
    // that midnight to 23:59:59 makes one full day.
    const span = isActivity ? { from: 0, to: 0 } : { from: secondsOf('start'), to: secondsOf('end') + 1 }
    // At least 1, so that a span of a few hours does not lead to a division by zero.
    const days = Math.max(1, Math.round((span.to - span.from) / DAY))

    const rows = params.numbers('zubIds').map((zubID) => {
      const keys = columns.flatMap((column) => column.list('keys').map(String))
      const figures = isActivity ? {} : zubFigures(demo, call, zubID, span, keys)
      // In the activity report, uniqueId is the place in activityIn's list counted from 1: 3 reads
      // the count for 30 days.
      const cells = columns.map((column) =>
        isActivity
          ? String(activityIn(demo, zubID)[column.number('uniqueId') - 1])
          : cellOf(column, figures, days),
      )
      return [zubOf(demo, zubID).name, ...cells]
    })
    return [['', ...columns.map((column) => column.text('headerText', ''))], ...rows]
  }

  api.post('analytics/export/data', (call) => ({
    csv: linesOf(call)
      .map((cells) => cells.map((cell) => `"${cell}"`).join(';'))
      .join('\r\n'),
  }))
  // The handler sends the file itself and so returns no answer.
  api.post('analytics/export/pdf', (call) => {
    const lines = linesOf(call).map((cells) => cells.join(' | '))
    call.response.attachment('Analytics.pdf').send(pdf(lines, { fontSize: 10, isLandscape: true }))
  })
}

export function analyticsScreenRoutes(api: Api): void {
  clusterRoutes(api)
  activityRoutes(api)
  exportRoutes(api)
}

/*
 * Turns items into PDF or CSV. The routes choose the items with the same functions as the
 * listings, so a member can print only what they may see. `factsOf` then reduces an item to plain
 * strings, from which `sendPdf` builds lines of text and `exportCsv` builds rows. The PDF goes
 * straight out through the response, while the CSV is returned inside an answer object.
 */
import type { Api, Call } from '../api'
import { dayOfText } from '../clock'
import { pdf } from '../files/pdf'
import { memberOf } from '../hotel/hotel'
import type { Demo } from '../state'
import { listTasks, searchTasks, visibleTasks } from './listing'
import { categoryName, locationName, plainText } from './names'
import { requestedTask } from './requested'
import { stateOf } from './states'
import { TASK_KINDS, type DemoTask } from './task'

const POST_PARTS = { format: 'portrait', comments: 1, attachements: 1, likers: 0 }

/**
 * Times are in seconds and Date wants milliseconds. The slice drops the seconds: "1.2.2024,
 * 09:05:00" becomes "1.2.2024, 09:05". A time of 0 means none and gives an empty string.
 */
const timeText = (time: number) => (time ? new Date(time * 1000).toLocaleString('de-DE').slice(0, -3) : '')

/** The columns that the demo can fill. */
function factsOf(demo: Demo, task: DemoTask): Record<string, string> {
  const nameOf = (userID: number) => memberOf(demo, userID).record.name
  // The order of these keys is also the order of the CSV's columns.
  return {
    ticket: String(task.ticket ?? ''),
    title: task.title,
    creater: nameOf(task.createrID),
    recipients: task.recipients.map(({ userID }) => nameOf(userID)).join(', '),
    location: locationName(demo, task),
    category: categoryName(demo, task),
    createTime: timeText(task.createTime),
    priority: task.priority,
    newestState: stateOf(task),
    text: plainText(task.text),
    deadline: timeText(task.deadline),
  }
}

const kindsOf = (type: string) => (type === 'TASK' ? TASK_KINDS : [type])

function sendPdf(demo: Demo, { body, response }: Call, name: string, tasks: DemoTask[]): void {
  const options = body.record('pdfOption')
  const table = options.record('table')
  const lines = tasks.flatMap((task) => {
    const facts = factsOf(demo, task)
    // The order is fixed here, and the request only switches columns on.
    const columns = ['title', 'location', 'type', 'priority', 'deadline'].filter((column) =>
      table.flag(column),
    )
    // `type` prints the category's name. Empty values drop out, so the parts of a row don't line
    // up as columns from one item to the next.
    const row = columns.map((column) => facts[column === 'type' ? 'category' : column]).filter(Boolean)
    // The description, if asked for and not empty, follows as an indented line of its own.
    return [row.join(' | '), ...(options.flag('description') && facts.text ? [`    ${facts.text}`] : [])]
  })
  const fontSize = options.record('fontSize').number('point', 10)
  const isLandscape = options.text('format') === 'landscape'
  response.attachment(`${name}.pdf`).send(pdf(lines, { fontSize, isLandscape }))
}

function exportCsv(demo: Demo, { body, userID }: Call, kinds: string[]) {
  const [start, end] = [dayOfText(body.text('minDate')), dayOfText(body.text('maxDate'), 1)]
  const rows = visibleTasks(demo, userID, kinds)
    .filter(
      ({ zubID, createTime }) => zubID === body.number('zubID') && createTime >= start && createTime < end,
    )
    .map((task) => factsOf(demo, task))
  // Columns come from the first row's keys, so no rows means no header either, and the CSV is an
  // empty string.
  const columns = Object.keys(rows[0] ?? {}).filter((column) => body.record('cols').flag(column))
  // Each cell is quoted below and its own quotes are doubled, so semicolons and line breaks in a
  // title stay within their cell: 12" pipe becomes "12"" pipe".
  const lines = [columns, ...rows.map((row) => columns.map((column) => row[column] ?? ''))]
  return {
    csv: lines.map((cells) => cells.map((cell) => `"${cell.replaceAll('"', '""')}"`).join(';')).join('\r\n'),
  }
}

export function printRoutes(api: Api): void {
  const { demo } = api

  api.post('pdf/getDefaultPDFSettings', () => ({
    success: true,
    pdfOption: {
      fontSize: 8,
      tasks: { format: 'portrait', description: 1 },
      news: POST_PARTS,
      ideas: POST_PARTS,
      handover: POST_PARTS,
      header: { left: 'logo', center: '', right: 'date' },
      footer: { left: '', center: '', right: 'page' },
    },
  }))

  api.post('tasks2/showPDFVersion', (call) => {
    const task = requestedTask(demo, call.body, call.userID)
    sendPdf(demo, call, `Entry-${task.taskID}`, [task])
  })

  api.post('tasks2/showListPDFVersion', (call) => {
    // A `q` among the filters makes this a search, which ignores the other filters.
    const [filters, kinds] = [call.body.record('filters'), kindsOf(call.body.text('type'))]
    const tasks = filters.has('q')
      ? searchTasks(demo, call.userID, kinds, filters.text('q'))
      : listTasks(demo, call.userID, kinds, filters)
    sendPdf(demo, call, 'List', tasks)
  })

  api.post('tmExport/task2Export', (call) => {
    const type = call.body.text('type')
    // `TASK` exports just these two kinds, whereas an empty type goes through `kindsOf` and
    // exports all of TASK_KINDS.
    return exportCsv(demo, call, type === 'TASK' ? ['TASK', 'TODO'] : kindsOf(type || 'TASK'))
  })
  for (const action of ['tm2Export', 'tmToolExport']) {
    api.post(`tmExport/${action}`, (call) => exportCsv(demo, call, [call.body.text('type')]))
  }
}

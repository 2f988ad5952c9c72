/*
 * Builds the history of a room from three sources: works that were planned, status changes of
 * those works, and room statuses set by hand. The room is reached through a work that the user may
 * read. Both routes share the same merging, one for a single day as data and the other for a span
 * of days as lines of text.
 */
import type { WireHistoryEntry } from '@/housekeeping/detail/history/historyApi'
import type { Api, Call } from '../api'
import { dayOfText, dayOfTime } from '../clock'
import { memberOf } from '../hotel/hotel'
import { refuse } from '../refusals'
import { textOfDay } from './days'
import type { DemoChange, DemoUnit } from './model'
import { housekeepingOf, mayRead, workOf } from './state'

/**
 * A status without a text here, such as done, reads as "finished".
 */
const CHANGE_TEXTS: Partial<Record<DemoChange['newStatus'], string>> = {
  in_progress: 'started',
  paused: 'paused',
  abort: 'aborted',
  open: 'reopened',
  rework: 'sent back',
}

export function historyRoutes(api: Api): void {
  const { demo } = api

  function unitOf({ body, userID }: Call): DemoUnit {
    const work = workOf(demo, body.number('workID'))
    return mayRead(demo, userID, work) ? work.unit : refuse('work not found')
  }

  /** Newest first. */
  function historyOf(unit: DemoUnit, firstDay: number, lastDay: number) {
    // Works are chosen by the day they belong to, and all their changes come along, even one made
    // on a later day.
    const works = housekeepingOf(demo).works.filter(
      (work) => work.unit === unit && work.day >= firstDay && work.day <= lastDay,
    )
    const ofWorks = works.flatMap(({ routine, changes }) =>
      changes.map(({ newStatus, createTime, userID }) => ({
        historyType: 'Work status',
        text: `${routine.name} ${CHANGE_TEXTS[newStatus] ?? 'finished'}`,
        createTime,
        userID,
      })),
    )
    // These carry a time within the day, so the upper limit is the start of the day after lastDay.
    // Comparing with lastDay itself would lose the whole last day.
    const ofRoom = (unit.statusChanges ?? [])
      .filter(({ createTime }) => createTime >= firstDay && createTime < dayOfTime(lastDay, 1))
      .map(({ status, ...change }) => ({
        ...change,
        historyType: 'Room status',
        text: `Room set to ${status.replaceAll('_', ' ')}`,
      }))
    // A work with a previous one follows from it and is not listed as planned. The userID 0 is
    // shown as System in the export.
    const planned = works
      .filter(({ previous }) => !previous)
      .map(({ routine, day }) => ({
        historyType: 'Work',
        text: `${routine.name} planned`,
        createTime: day,
        userID: 0,
      }))
    // Reversing a stable sort also flips entries of equal time, so a planned work stays below a
    // change made at that same moment.
    return [...planned, ...ofWorks, ...ofRoom].sort((a, b) => a.createTime - b.createTime).reverse()
  }

  api.post('housekeeping/history', (call): { historyData: WireHistoryEntry[] } => {
    const day = dayOfText(call.body.text('date'))
    return { historyData: historyOf(unitOf(call), day, day) }
  })

  api.post('housekeeping/historyExport', (call) => {
    const start = call.body.text('startDate')
    // An empty end date exports the start day alone.
    const entries = historyOf(unitOf(call), dayOfText(start), dayOfText(call.body.text('endDate') || start))
    const lines = entries.map(({ createTime, text, userID }) =>
      [textOfDay(createTime), text, userID ? memberOf(demo, userID).record.name : 'System'].join(';'),
    )
    return { csv: ['Date;Event;By', ...lines].join('\r\n') }
  })
}

/*
 * Records when members work and pause, and lists those periods for one member or for several. A
 * period is open while its endTime is null. Ending a shift also frees the member's works of today
 * that have no status change yet, and the answer says whether any were freed.
 */
import type { Api } from '../api'
import { dayFromToday, dayOfText, now } from '../clock'
import { badRequest } from '../refusals'
import { housekeepingOf } from './state'

export function workTimeRoutes(api: Api): void {
  const timesOf = (userID: number) =>
    housekeepingOf(api.demo).workTimes.filter((time) => time.userID === userID)

  api.post('workTime/workTime.json', ({ userID }) => ({ success: true, result: timesOf(userID) }))

  api.post('workTime/workTimeSet', ({ body, userID }) => {
    const { workTimes, works } = housekeepingOf(api.demo)
    const type = body.text('type')
    if (type !== 'work' && type !== 'pause') badRequest(`${type} is not a kind of work time`)
    // Runs for start and stop alike, so a new start first closes a period left open. 'work' closes
    // a running pause too, while 'pause' leaves the work period running. Periods that have ended
    // keep their endTime.
    for (const time of timesOf(userID)) {
      if (time.type === type || type === 'work') time.endTime ??= now()
    }
    const isStart = body.text('state') === 'start'
    if (isStart) workTimes.push({ userID, type, startTime: now(), endTime: null })

    // What has not been begun by the end of a shift is left to the next one.
    const isHandedOver = type === 'work' && !isStart
    const left = works.filter(
      (work) =>
        isHandedOver && work.userID === userID && work.day === dayFromToday(0) && !work.changes.length,
    )
    for (const work of left) work.userID = 0
    return { success: true, reloadWork: left.length > 0 }
  })

  api.post('workTime/workTimeAll.json', ({ body }) => {
    const from = dayOfText(body.text('startTime'))
    const until = dayOfText(body.text('endTime'), 1)
    // A period counts by its start alone, so one that begins just before `until` is listed even if
    // it ends later.
    const within = (userID: number) =>
      timesOf(userID).filter(({ startTime }) => startTime >= from && startTime < until)
    return { success: true, result: Object.fromEntries(body.numbers('users').map((ID) => [ID, within(ID)])) }
  })
}

/*
 * Walks one cleaning and its inspection through a single chain of status changes and checks both
 * works and the room after each. The steps share one state, so each starts where the one before
 * left off.
 */
import { expect, it } from 'vitest'
import { housekeepingOf } from './state'
import { changeStatus, followUpOf, type RequestedStatus } from './stateMachine'

it('takes a room through cleaning, rework and inspection', () => {
  const state = housekeepingOf({ options: { members: 50, items: 0, password: '' } })
  const cleaning = state.works.find(({ unit }) => unit.objID === 1210)
  const inspection = cleaning && followUpOf(state, cleaning)
  if (!cleaning || !inspection) throw new Error('Room 210 has no work')
  const after = (work: typeof cleaning, status: RequestedStatus) => {
    changeStatus(state, work, status, { userID: 1, createTime: 1 })
    return [cleaning.workStatus, inspection.workStatus, cleaning.unit.housekeepingStatus]
  }

  expect(after(cleaning, 'in_progress')).toEqual(['in_progress', 'waiting', 'dirty'])
  // The refusal comes before anything is written, so the next step still starts from in_progress.
  expect(() => after(cleaning, 'rework')).toThrow()
  expect(after(cleaning, 'done')).toEqual(['inspection_pending', 'open', 'clean'])
  expect(after(cleaning, 'rework')).toEqual(['rework', 'waiting', 'pickup'])
  after(cleaning, 'done')
  expect(after(inspection, 'done')).toEqual(['done', 'done', 'inspected'])
  expect(after(inspection, 'open')).toEqual(['inspection_pending', 'open', 'clean'])
  // A closed room keeps its status, while both works still move on.
  cleaning.unit.housekeepingStatus = 'out_of_order'
  expect(after(inspection, 'done')).toEqual(['done', 'done', 'out_of_order'])
})

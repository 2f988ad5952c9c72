/*
 * Pins down which stored escalation times the keep switch still names once an edit takes the
 * deadline away.
 */
import { expect, it } from 'vitest'
import { keepEscalationsText } from './escalations'

it('leaves only those escalations of an edited task that do not end with its deadline', () => {
  const created = new Date(2027, 0, 15, 9).getTime() / 1000
  const deadline = new Date(2027, 0, 16, 9).getTime() / 1000
  const item = {
    deadline,
    escalationSettings: [
      { escalationMinutes: '60', escalationType: 'deadline' },
      { escalationMinutes: 120, escalationType: 'createTime' },
    ],
    escalationTimes: { 0: deadline + 3600, 1: String(created + 7200) },
  }
  const says = (deadlineOption: 'select' | 'none') => keepEscalationsText(item, { deadlineOption })
  expect(says('select')).toBe('Keep escalations at: 16.01.2027 10:00, 15.01.2027 11:00')
  // The rule of 60 minutes ended at the deadline plus 3600 seconds, the 10:00 entry, so that time
  // drops out and the label turns singular.
  expect(says('none')).toBe('Keep escalation at: 15.01.2027 11:00')
})

/*
 * Checks how a handover's records become what the screen and the partner get: action fields and
 * their sent values, new guest messages, checklist recipients and linked entries. Small hand-made
 * records go through the real functions, with numbers partly as text and flags as 1 or '1'. Only
 * the ID of the session's user is swapped, for the checklist.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { WireCommentPool } from '@/common/comments/commentRecord'
import { user } from '@/core/session/user'
import { toPost } from '../post/postRecord'
import type { PostDetail } from '../post/postsApi'
import { fieldsOf, isFilled, toActionFields, type ApiActionRecord } from './apiAction'
import { linksOf } from './linkedEntries'
import { useGuestThread } from './useGuestThread'
import { checklistRecipientsOf } from './useHandoverChecklist'

const action: ApiActionRecord = {
  action: 'reply',
  fields: [
    { field: 'reply', type: 'text' },
    { name: 'Nights', type: 'number' },
    { name: 'Public', type: 'bool' },
    { name: 'Place', type: 'tree', meta: { freetext: '1' } },
    { name: 'Source', type: 'hidden' },
    { name: 'For', type: 'user_group', meta: { freetext: 1 } },
  ],
}

test('what counts as filled in, and what is sent', () => {
  const fields = fieldsOf(action, 1)
  const [reply, nights, isPublic, place, source, reader] = fields
  if (!reply || !nights || !isPublic || !place || !source || !reader) throw new Error('A field is missing')
  // The bool counts without being touched and the hidden field even without a value; Place and For
  // stay empty until something is chosen or typed.
  expect(fields.map(isFilled)).toEqual([false, false, true, false, true, false])
  expect(isFilled({ ...reply, value: '<p class="a"></p><br />' })).toBe(false)
  // Cleared, which is not the same as 0.
  expect(isFilled({ ...nights, value: '' })).toBe(false)
  expect(isFilled({ ...nights, value: 0 })).toBe(true)

  const sent = toActionFields([
    { ...reply, value: '<p>Thanks</p>' },
    { ...nights, value: '' },
    { ...place, freetextValue: 'The yard' },
    { ...reader, freetextValue: 'The night porter' },
  ])
  // Nights was cleared, so its key is absent rather than sent empty. The zubID in each meta is the
  // second argument of fieldsOf.
  expect(sent).toEqual({
    reply: '<p>Thanks</p>',
    Place: { name: 'Place', value: [{ freetext: 'The yard' }], meta: { freetext: '1', zubID: 1 } },
    For: { name: 'For', value: [{ freetext: 'The night porter' }], meta: { freetext: 1, zubID: 1 } },
  })
})

test('what the partner has filled in already stands in the form, and goes back with it', () => {
  const filled: ApiActionRecord = {
    action: 'reply',
    fields: [
      { field: 'booking', type: 'hidden', value: 'B7' },
      { field: 'reply', type: 'text', result: '<p>Dear guest</p>' },
      { name: 'Nights', type: 'number', value: '3' },
    ],
  }
  // The reply has no value, so its result steps in, and the text '3' goes back as the number 3.
  expect(toActionFields(fieldsOf(filled, 1))).toMatchObject({
    booking: 'B7',
    reply: '<p>Dear guest</p>',
    Nights: { value: 3 },
  })
})

test('a message of the guest is new only if it came after the last reading', () => {
  const pool: WireCommentPool = {
    ID: 1,
    threads: [
      { ID: 2, type: 'STANDARD', comments: [{ ID: 3, createTime: 100 }] },
      {
        ID: 4,
        type: 'BOT',
        comments: [
          { ID: 5, createTime: 150 },
          { ID: 6, createTime: 250 },
        ],
      },
    ],
  }
  // Without both the type BOT and a BOT thread there would be no comment interface. The last
  // reading, 200, lies between the guest's messages at 150 and 250.
  const post = toPost('handover', { ID: 1, zubID: 1, type: 'BOT', commentPool: pool, previousReadTime: 200 })
  const detail = {
    post,
    attachements: [],
    rights: {},
    updateHistory: [],
    isLocked: false,
  } satisfies PostDetail
  // The scope owns the composable's watcher outside a component. That watcher is immediate, so the
  // interface exists once run returns.
  const api = effectScope().run(() =>
    useGuestThread(
      () => detail,
      () => false,
      () => undefined,
    ),
  )
  const messages = api?.value?.conversations.map(({ comment }) => api.value?.isNew(comment))
  expect(messages).toEqual([false, true])
})

test('whoever looks at the checklist is among its recipients, if only to read', () => {
  // The inner user.get() is evaluated before mockReturnValue applies, so it still reaches the real
  // method.
  vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: 12 })
  const entry = { recipientType: 'projectUser', createTime: 0, readTime: 0, latestReadTime: 0 }
  const roles = [
    { ...entry, recipientID: 3, roles: ['creater', 'recipientViaGroup'] },
    { ...entry, recipientID: 4, roles: ['ignorer'] },
  ]
  // 'recipientViaGroup' counts by its beginning, and the order is that of the function's own list,
  // not the record's.
  expect(checklistRecipientsOf({ roles })).toEqual({
    12: { roles: [] },
    3: { roles: ['recipient', 'creater'] },
    4: { roles: [] },
  })
})

test('linked entries are told apart by their roles', () => {
  const record = (ID: number, role: string, item?: object) => ({ ID, role, item, title: role })
  const links = linksOf([
    record(1, 'repair/origin', { taskID: '5', title: 'Tap drips' }),
    record(2, 'task/followUp'),
    record(3, 'template', { itemType: 'task_template', ID: 9 }),
    record(4, 'image'),
  ])
  // The first item names no type, so 'repair' is taken from its role; 'image' fits no list.
  expect(links).toMatchObject({
    originTasks: [{ itemType: 'repair', taskID: 5, title: 'Tap drips' }],
    followUpTasks: [{ itemType: 'task' }],
    templates: [{ ID: 9 }],
  })
})

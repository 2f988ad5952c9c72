/*
 * Sends signals through chatEvents and compares what its listeners hear with the rules of
 * messageNews. The helper subscribes, notifies in the given order, unsubscribes and returns the
 * log, so a test reads as signals against tellings. The memory of messageNews outlives a test, so
 * the second one needs IDs that the first has not used.
 */
import { expect, test } from 'vitest'
import { chatEvents } from './chatEvents'
import { asItStands } from './messageNews'
import { toMessage, toMessageChange, type WireMessage } from './messageRecord'

/** What the screens are told of these signals. */
function tell(signals: ['message' | 'editMessage' | 'deleteMessage', Partial<WireMessage>][]) {
  const told: unknown[] = []
  const stops = [
    chatEvents.on('message', ({ ID, text }, isNewest) => told.push([ID, text, isNewest])),
    chatEvents.on('editMessage', ({ ID, text }) => told.push([ID, text])),
    chatEvents.on('deleteMessage', ({ ID }) => told.push([ID, 'deleted'])),
  ]
  for (const [name, fields] of signals) {
    const wire = { ID: 0, chatID: 1, ...fields }
    if (name === 'message') chatEvents.notify(name, toMessage(wire))
    else chatEvents.notify(name, toMessageChange(wire))
  }
  for (const stop of stops) stop()
  return told
}

test('a message is told once, and one that comes late is not the newest', () => {
  const signals = [2, 4, 4, 3, 2].map((ID) => ['message', { ID, text: `${ID}` }] as ['message', object])
  // 2 and 4 raise the newest ID in turn, the repeated 4 and 2 are dropped as told, and 3 is new
  // but below 4.
  expect(tell(signals)).toEqual([
    [2, '2', true],
    [4, '4', true],
    [3, '3', false],
  ])
})

test('neither a late signal nor an older answer brings back what was edited or deleted', () => {
  const sent = { ID: 11, text: 'At nine', editTime: 0 }
  const told = tell([
    ['message', sent],
    ['editMessage', { ID: 11, text: 'At eleven', editTime: 30 }],
    ['editMessage', { ID: 11, text: 'At ten', editTime: 20 }],
    ['deleteMessage', { ID: 12, text: 'deleted_message', trash: 1 }],
    ['editMessage', { ID: 12, text: 'Room 4', editTime: 40 }],
    ['message', { ID: 12, text: 'Room 3' }],
  ])
  // The edit of time 20 loses to that of 30, and an edit cannot undo the deletion of 12. Message
  // 12 itself arrives afterwards and is still told, but with the text of its deletion.
  expect(told).toEqual([
    [11, 'At nine', true],
    [11, 'At eleven'],
    [12, 'deleted'],
    [12, 'deleted_message', true],
  ])
  expect(asItStands(toMessage({ chatID: 1, ...sent })).text).toBe('At eleven')
  const answer = toMessage({ ID: 13, chatID: 1, repliedToMessage: { ID: 12, text: 'Room 3' } })
  expect(asItStands(answer).repliedToMessage).toMatchObject({ text: 'deleted_message', isDeleted: true })
})

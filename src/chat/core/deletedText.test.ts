/*
 * Runs one deleted message past different viewers and compares the sentence each of them gets.
 */
import { expect, it } from 'vitest'
import { chatDeletedMessageText } from './deletedText'
import { toParticipant } from './participants'

/**
 * User IDs lie 100 above participant IDs, so a lookup by the wrong one would find nobody. Right 1
 * makes Ines the manager; Marek and Amara have right 2.
 */
const participant = (ID: number, chatRightID: number, name: string) =>
  toParticipant({ ID, chatRightID, user: { ID: ID + 100, name } })
const participants = [participant(1, 1, 'Ines'), participant(2, 2, 'Marek'), participant(3, 2, 'Amara')]

// After the title come the author, the remover, the viewer and the expected text. Participant 9 is
// in nobody's list.
it.each([
  ['the author', 2, 2, 2, 'You deleted this message.'],
  ['a manager who is the author', 1, 1, 1, 'You deleted this message.'],
  ['the manager who deleted it', 2, 1, 1, "You deleted Marek's message."],
  ['the author, of a manager', 2, 1, 2, 'Ines (Chat Manager) deleted this message.'],
  ['the author, of another member', 2, 3, 2, 'This message was deleted.'],
  ['everybody else', 2, 1, 3, 'This message was deleted.'],
  ['somebody who is not listed', 2, 2, 9, 'This message was deleted.'],
])('tells %s', (_, participantID, trashByParticipantID, viewerID, text) => {
  const message = { participantID, trashByParticipantID, creatorName: 'Marek' }
  expect(chatDeletedMessageText(message, viewerID, participants)).toBe(text)
})

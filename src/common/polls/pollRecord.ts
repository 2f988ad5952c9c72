import { currentMinute } from '@/lib/dates/currentTime'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'

export interface PollAnswer {
  ID: number
  text: string
  count: number
}

export interface PollRecord {
  ID: number
  title: string
  text: string
  createrID: number
  createTime: number
  answers: PollAnswer[]
  /** How many answers a member may pick; 0 for any number. */
  choice: number
  anonymous: boolean
  /** Unix seconds, like the reminder. */
  deadline: number | null
  reminder: number | null
  /** The members who may vote, and those who have. */
  recipients: { all: number[]; answered: number[] }
  /** One for each member and answer picked. */
  replies: { userID: number; answerID: number; createTime: number }[]
  answeredCount: number
  recipientCount: number
}

/** A post's `poll` as the server sends it. */
export interface WirePoll {
  ID: WireNumber
  title: string
  text?: string | null
  createrID: WireNumber
  createTime: WireNumber
  answers: WireList<{ ID: WireNumber; text: string; count?: WireNumber }>
  choice?: WireNumber | null
  anonymous?: WireFlag
  deadline?: WireNumber | null
  reminder?: WireNumber | null
  recipients?: { all?: WireList<WireNumber>; answered?: WireList<WireNumber> }
  replies?: WireList<Record<'userID' | 'answerID' | 'createTime', WireNumber>>
  answeredCount?: WireNumber
  recipientCount?: WireNumber
}

export function toPoll(wire: WirePoll): PollRecord {
  return {
    ID: toNumber(wire.ID),
    title: wire.title,
    text: wire.text ?? '',
    createrID: toNumber(wire.createrID),
    createTime: toNumber(wire.createTime),
    answers: toList(wire.answers).map(({ ID, text, count }) => ({
      ID: toNumber(ID),
      text,
      count: toNumber(count),
    })),
    choice: toNumber(wire.choice),
    anonymous: toFlag(wire.anonymous),
    deadline: toNumber(wire.deadline) || null,
    reminder: Math.trunc(toNumber(wire.reminder)) || null,
    recipients: {
      all: toList(wire.recipients?.all).map(toNumber),
      answered: toList(wire.recipients?.answered).map(toNumber),
    },
    replies: toList(wire.replies).map(({ userID, answerID, createTime }) => ({
      userID: toNumber(userID),
      answerID: toNumber(answerID),
      createTime: toNumber(createTime),
    })),
    answeredCount: toNumber(wire.answeredCount),
    recipientCount: toNumber(wire.recipientCount),
  }
}

export const isPast = (deadline: number | null): boolean =>
  deadline !== null && currentMinute().getTime() / 1000 > deadline

/** Those of the picked answers that the poll has as they were when they were picked, as far as it allows. */
export const stillPicked = (picks: readonly PollAnswer[], { answers, choice }: PollRecord): number[] =>
  picks
    .filter((pick) => answers.some(({ ID, text }) => ID === pick.ID && text === pick.text))
    .map(({ ID }) => ID)
    .slice(0, choice || undefined)

/** The ticked answers after a tap on one. With a single choice the tick moves; with a higher limit, the limit holds. */
export function select(ticked: readonly number[], answerID: number, choice: number): readonly number[] {
  if (ticked.includes(answerID)) return ticked.filter((ID) => ID !== answerID)
  if (choice === 1) return [answerID]
  return choice && ticked.length >= choice ? ticked : [...ticked, answerID]
}

import { getDateTimeText } from '@/core/dates/dateTexts'
import { isGroupRecord, type Recipient } from '../../pickers/recipients/recipientRef'
import type { PollRecord } from '../pollRecord'

/** Who may vote, as the server codes it. */
export const VOTERS = { unchanged: -1, everybody: 0, chosen: 3, recipientsOfPost: 4 } as const

export const MIN_ANSWERS = 2

/** A poll as its dialog holds it. */
export interface ModalPoll {
  title: string
  text: string
  /** Those that are stored already have an `ID`. */
  answers: { ID?: number; text: string }[]
  /** 1 for one answer, 0 for several. */
  choiceOption: 0 | 1
  /** With several: how many at most. */
  choice: number | null
  anonymous: boolean
  deadline: number | null
  reminder: number | null
  recipientOption: number
  recipientList: Recipient[]
  /** The poll that is being edited. */
  was?: Pick<PollRecord, 'choice' | 'anonymous' | 'reminder'>
}

export function toModalPoll(poll?: PollRecord): ModalPoll {
  const {
    title = '',
    text = '',
    choice = 0,
    anonymous = false,
    deadline = null,
    reminder = null,
  } = poll ?? {}
  return {
    title,
    text,
    anonymous,
    deadline,
    reminder,
    answers: poll?.answers.map(({ ID, text }) => ({ ID, text })) ?? [
      { text: '' },
      { text: '' },
      { text: '' },
    ],
    choiceOption: choice === 1 ? 1 : 0,
    choice: choice > 1 ? choice : null,
    recipientOption: poll ? VOTERS.unchanged : VOTERS.recipientsOfPost,
    recipientList: [],
    was: poll && { choice, anonymous, reminder },
  }
}

/** Votes cannot stay when fewer answers are allowed than were picked, or when their anonymity would end. */
export function resetVotes({ was, choiceOption, choice, anonymous }: ModalPoll): boolean {
  if (!was) return false
  const limit = choiceOption === 1 ? 1 : (choice ?? Infinity)
  return limit < (was.choice || Infinity) || (was.anonymous && !anonymous)
}

const filledAnswers = ({ answers }: ModalPoll) => answers.filter(({ text }) => text.trim())

export function findErrors(poll: ModalPoll) {
  const { reminder, deadline, was } = poll
  const hasPassed = (time: number | null) => time !== null && time <= Date.now() / 1000
  return {
    title: !poll.title.trim(),
    answers: filledAnswers(poll).length < MIN_ANSWERS,
    recipientList: poll.recipientOption === VOTERS.chosen && !poll.recipientList.length,
    // A poll that is there already may be closed by its deadline.
    deadline: !was && hasPassed(deadline),
    reminder: reminder !== (was?.reminder ?? null) && hasPassed(reminder),
    reminderDeadline: reminder !== null && deadline !== null && reminder > deadline,
  }
}

export function toCreateRequest(poll: ModalPoll) {
  const { title, text, anonymous, reminder, deadline } = poll
  const chosen = poll.recipientOption === VOTERS.chosen ? poll.recipientList : []
  return {
    title,
    text,
    answers: poll.answers.map((answer) => answer.text),
    choice: poll.choiceOption,
    multipleChoice: poll.choiceOption === 1 ? null : poll.choice,
    anonymous,
    reminder: reminder ? 1 : 0,
    reminderDate: reminder ? getDateTimeText(reminder) : '',
    reminderTime: '',
    deadline,
    deadlineDate: deadline ? getDateTimeText(deadline) : '',
    deadlineTime: '',
    recipientChoice: poll.recipientOption,
    recipients: chosen.filter((entry) => !isGroupRecord(entry)).map(({ ID }) => ID),
    groupRecipients: chosen.filter(isGroupRecord).map(({ ID }) => ID),
  }
}

/** A stored answer that is missing from `stillAnswers` is deleted. */
export function toEditRequest(poll: ModalPoll) {
  const filled = filledAnswers(poll)
  return {
    ...toCreateRequest(poll),
    answers: filled.filter(({ ID }) => !ID).map(({ text }) => text),
    stillAnswers: Object.fromEntries(filled.flatMap(({ ID, text }) => (ID ? [[ID, text] as const] : []))),
    deleteReplies: resetVotes(poll),
  }
}

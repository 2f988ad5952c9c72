/*
 * Works out from an appointment's participants and permitted actions how one member has answered,
 * how that reads, and which answers remain open to them. The other functions that take a member's
 * ID go through ownAnswer, so a changed rule there reaches the sentence, the opened groups and the
 * offered buttons alike. Nothing is stored here or changed in the event.
 */
import { getDateText, getTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import type { Tone } from '@/ui/theme/tone'
import type { EventRecord, ParticipationState } from './eventRecord'

type Participation = Pick<EventRecord, 'participants' | 'actions' | 'createTime'>

/** In the order in which a detail tells them. */
const GROUPS = ['accepted', 'denied', 'maybe', 'pending'] as const

export const stateTone: Record<ParticipationState, Tone> = {
  accepted: 'success',
  maybe: 'warning',
  denied: 'danger',
  pending: 'neutral',
}

export const stateText = (state: ParticipationState): string =>
  ({
    accepted: t('acceptedCalendarState', 'calendar'),
    maybe: t('maybeCalendarState', 'calendar'),
    denied: t('deniedCalendarState', 'calendar'),
    pending: t('pendingCalendarState', 'calendar'),
  })[state]

/** The member's own answer, unless they are not invited. */
export function ownAnswer({ participants, createTime }: Participation, userID: number) {
  const own = participants.find((participant) => participant.userID === userID)
  // Looking the state up among the groups yields undefined for somebody who is not invited and for
  // a state outside the four, so callers need only one check.
  const state = GROUPS.find((group) => group === own?.state)
  // An answer without a time of its own, or with 0, counts from when the appointment was created.
  return state && { state, since: own?.since || createTime }
}

/** "You have accepted at 04.03.2024 10:00"; "" before the member has answered. */
export function answerText(event: Participation, userID: number): string {
  const own = ownAnswer(event, userID)
  // Built before the state is checked, so both texts are asked for with undefined when the member
  // is not invited; the default branch then drops them.
  const when = { '%date': getDateText(own?.since), '%time': getTimeText(own?.since) }
  switch (own?.state) {
    case 'accepted':
      return t('You have accepted at %date %time', 'calendar', when)
    case 'maybe':
      return t('You said maybe at %date %time', 'calendar', when)
    case 'denied':
      return t('You have denied at %date %time', 'calendar', when)
    default:
      return ''
  }
}

/** Who has answered what, the member first. A participant sees their own group opened, an onlooker all of them. */
export function participantGroups(event: Participation, userID: number) {
  const own = ownAnswer(event, userID)?.state
  return GROUPS.flatMap((state) => {
    // The filter makes a new list, so sorting leaves the event's own order alone. Only the member
    // moves: for member 7, the IDs 3, 7, 9 become 7, 3, 9.
    const IDs = event.participants
      .filter((participant) => participant.state === state)
      .map((participant) => participant.userID)
      .sort((a, b) => Number(b === userID) - Number(a === userID))
    // flatMap swallows the empty list, so a state that nobody has gets no group.
    return IDs.length ? { state, userIDs: IDs, isOpen: own === undefined || own === state } : []
  })
}

/**
 * Pending has no entry, so it is neither offered nor matched as a given answer.
 */
const ANSWERS = [
  { action: 'accept', state: 'accepted' },
  { action: 'maybe', state: 'maybe' },
  { action: 'deny', state: 'denied' },
] as const

export const hasAnswered = (event: Participation, userID: number, answer: string): boolean =>
  ANSWERS.some(({ action, state }) => action === answer && state === ownAnswer(event, userID)?.state)

/** The answers that the member can still give. */
export function offeredAnswers(event: Participation, userID: number) {
  const labels = {
    accept: t('acceptCalendarAction', 'calendar'),
    maybe: t('maybeCalendarAction', 'calendar'),
    deny: t('denyCalendarAction', 'calendar'),
  }
  const own = ownAnswer(event, userID)?.state
  // Without an entry in actions nothing is offered. A member who has accepted and may accept or
  // deny is offered only deny.
  return ANSWERS.filter(({ action, state }) => state !== own && event.actions[userID]?.includes(action)).map(
    ({ action }) => ({ action, label: labels[action] }),
  )
}

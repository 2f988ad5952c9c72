/*
 * Works out the state and text that a tap or an entry leads to, without storing or sending
 * anything. draftAnswer settles the state first and then hands number quests to numberDraft, which
 * may return an error in place of a draft.
 */
import { mark } from '@/i18n/lang'
import { parseDecimal } from '@/lib/decimal'
import type { QuestRecord, ResponseState } from '../records'

export type RequestedState = ResponseState | 'toggle'
type Draft = { state: ResponseState; response: string } | { error: string }

export function isSettled(state: ResponseState): boolean {
  return state === 'done' || state === 'problem' || state === 'skipped'
}

/** The state that a quest takes by what is typed into its field. */
export function stateAfterTyping(
  { response: kind }: QuestRecord,
  state: ResponseState,
  text: string,
): ResponseState {
  // Typing turns "unset" into "done" but leaves "problem" and "skipped" alone. Clearing the field
  // takes back only a "done" that needs its text.
  if (text.trim()) return isSettled(state) ? state : 'done'
  return state === 'done' && kind !== 'optional' ? 'unset' : state
}

function numberDraft({ meta, questType }: QuestRecord, state: ResponseState, text: string): Draft {
  const number = parseDecimal(text)
  if (Number.isNaN(number)) {
    // Only "done" insists on a number; other states drop the unreadable text.
    if (state !== 'done') return { state, response: '' }
    return questType === 'measurement'
      ? { error: mark('A Reading is required!', 'checklist') }
      : { error: mark('A value is required!', 'checklist') }
  }
  // A comparison with NaN is false, so a bound that does not parse sets no limit.
  if (number > parseDecimal(meta.numberMax)) return { error: mark('The number is too big!', 'checklist') }
  if (number < parseDecimal(meta.numberMin)) return { error: mark('The number is too small!', 'checklist') }
  // "1,5" is stored as "1.5".
  return { state: state === 'unset' ? 'done' : state, response: text.trim().replace(',', '.') }
}

/** The state and value that a tap or an entry amounts to, or what is wrong with the entry. */
export function draftAnswer(
  quest: QuestRecord,
  current: ResponseState,
  requested: RequestedState,
  text: string,
): Draft {
  const toggled = isSettled(current) ? 'unset' : 'done'
  const state = requested === 'toggle' ? toggled : requested
  if (quest.response === 'number') return numberDraft(quest, state, text)
  const keepsText = quest.response !== 'none' || state === 'problem' || state === 'skipped'
  return { state, response: keepsText ? text : '' }
}

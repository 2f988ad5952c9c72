import type { ChecklistResponseRecord, QuestRecord } from '../records'

/** What an answer lacks or must not have, as keys of the category "checklist". */
export function contentErrors(
  { state, response, comment }: ChecklistResponseRecord,
  quest: QuestRecord,
): string[] {
  const isUnexplained = !response && !comment
  if (state === 'skipped' && isUnexplained && quest.questType !== 'status') return ['NEED_REASON_FOR_SKIP']
  if (state === 'problem' && isUnexplained && (quest.questType === 'quest' || quest.response === 'required'))
    return ['PLEASE_ENTER_PROBLEM']
  if (state !== 'done') return []
  if (quest.response === 'none' && response) return ['NO_RESPONSE_ALLOWED']
  return ['required', 'number'].includes(quest.response) && !response ? ['RESPONSE_REQUIRED'] : []
}

export const isSameAnswer = (one: ChecklistResponseRecord, other: ChecklistResponseRecord): boolean =>
  (['state', 'response', 'comment'] as const).every((field) => (one[field] ?? '') === (other[field] ?? ''))

/** What two members have made of one note. */
export function bothNotes(before = '', theirs = '', own = ''): string {
  const written = new Set([theirs, own].filter((note) => note !== before))
  return written.size ? [...written].filter(Boolean).join('\n') : before
}

/**
 * For a note or a photo. The time moves, so that no phone that has not seen the addition replaces it, but
 * hardly: it tells how long an answer may be changed, and where a walk has got to.
 */
export const addedTo = (answer: ChecklistResponseRecord): ChecklistResponseRecord => ({
  ...answer,
  createTime: answer.createTime && answer.createTime + 1,
})

/**
 * A note or a photo joins the answer that a colleague has given meanwhile, whose own note stays. Nothing for
 * what says more than that, and where the server has refused as much already.
 */
export function joinedTo(
  theirs: ChecklistResponseRecord,
  { formerResponse: former, ...own }: ChecklistResponseRecord,
  hasFiles = false,
): ChecklistResponseRecord | undefined {
  if (!former || (isSameAnswer(theirs, former) && theirs.createTime === former.createTime)) return undefined
  // A photo ticks off what nobody has answered.
  const isTick = hasFiles && former.state === 'unset' && own.state === 'done'
  const state = isTick ? 'unset' : own.state
  if (!isSameAnswer({ ...own, state, comment: former.comment }, former)) return undefined

  return {
    ...addedTo(theirs),
    questID: own.questID,
    userID: theirs.userID ?? own.userID,
    ...(isTick && theirs.state === 'unset' && { state: 'done' }),
    comment: bothNotes(former.comment, theirs.comment, own.comment),
    meta: theirs.meta ?? own.meta,
    formerResponse: theirs,
  }
}

export function isPastTimeLimit({ state, createTime }: ChecklistResponseRecord, limit: number): boolean {
  return state !== 'unset' && createTime !== undefined && Math.floor(Date.now() / 1000) - createTime > limit
}

export const nowInSeconds = () => Math.round(Date.now() / 1000)

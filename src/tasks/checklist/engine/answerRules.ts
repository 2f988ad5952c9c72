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

export const saysSame = (one: ChecklistResponseRecord, other: ChecklistResponseRecord): boolean =>
  (['state', 'response', 'comment'] as const).every((field) => (one[field] ?? '') === (other[field] ?? ''))

export function isPastTimeLimit({ state, createTime }: ChecklistResponseRecord, limit: number): boolean {
  return state !== 'unset' && createTime !== undefined && Math.floor(Date.now() / 1000) - createTime > limit
}

export const nowInSeconds = () => Math.round(Date.now() / 1000)

import type { ChecklistMode, ChecklistResponseRecord } from '../records'

type Answer = ChecklistResponseRecord

// Shared, so that a quest whose answer has not changed keeps the same record and is not drawn again.
const UNSET: Answer = Object.freeze({ state: 'unset' })
const ALL_DONE: Answer = Object.freeze({ state: 'done' })
const SOME_DONE: Answer = Object.freeze({ state: 'partial' })

/** There is one answer per quest, and in the mode "each" one per quest and member. */
export function takesPlaceOf(answer: Answer, other: Answer, mode?: ChecklistMode): boolean {
  return answer.questID === other.questID && (mode !== 'each' || answer.userID === other.userID)
}

export function withAnswer(list: readonly Answer[], answer: Answer, mode?: ChecklistMode): Answer[] {
  const isReplaced = (other: Answer) => takesPlaceOf(answer, other, mode)
  return list.some(isReplaced) ? list.map((other) => (isReplaced(other) ? answer : other)) : [...list, answer]
}

export function byQuest(list: readonly Answer[]): Map<number | undefined, Answer[]> {
  const groups = new Map<number | undefined, Answer[]>()
  for (const answer of list) groups.set(answer.questID, [...(groups.get(answer.questID) ?? []), answer])
  return groups
}

/** Of one quest's answers, the one that a member sees. */
export function countingAnswer(
  answers: readonly Answer[],
  mode: ChecklistMode | undefined,
  memberID: number,
  recipientIDs: readonly number[],
): Answer {
  if (mode !== 'each') return answers[0] ?? UNSET
  const own = answers.find(({ userID }) => userID === memberID)
  if (own) return own
  const done = answers.filter(({ state }) => state === 'done').length
  if (!done || recipientIDs.includes(memberID)) return UNSET
  return done >= recipientIDs.length ? ALL_DONE : SOME_DONE
}

export function latestTime(answers: readonly (Answer | undefined)[]): number | undefined {
  const times = answers.map((answer) => answer?.createTime).filter((time) => time !== undefined)
  return times.length ? Math.max(...times) : undefined
}

export function isOpen({ state }: Answer): boolean {
  return state === 'unset' || state === 'process'
}

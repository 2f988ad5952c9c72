import type { ChecklistResponseRecord, QuestRecord } from '../records'

/** What the device knew when `answer` was given, by which the server tells whether others answered meanwhile. */
export function answerTimes(
  answer: ChecklistResponseRecord,
  quests: readonly QuestRecord[],
  answerOf: (quest: QuestRecord) => ChecklistResponseRecord,
) {
  let newest: number | undefined
  let own: number | undefined
  for (const quest of quests) {
    const isOwn = quest.ID === answer.questID
    if (isOwn) own = answer.formerResponse ? answer.formerResponse.createTime : newest
    const time = isOwn ? own : answerOf(quest).createTime
    if (time !== undefined) newest = Math.max(time, newest ?? time)
  }
  return { latestResponseCreateTime: newest ?? 'unset', curQuestResponseTime: own ?? 'unset' } as const
}

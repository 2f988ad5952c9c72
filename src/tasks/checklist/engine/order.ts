import type { ChecklistResponseRecord, QuestRecord } from '../records'

type AnswerOf = (quest: QuestRecord) => ChecklistResponseRecord

export interface PossibleQuests {
  quests: QuestRecord[]
  /** In a walk of free order: the checkpoint that was passed last. */
  activeCp?: QuestRecord
}

export const isCheckpoint = (quest: QuestRecord) => quest.questType === 'checkpoint'

/** A checkpoint that is passed by a scan, not by a tap. */
export function requiresTag(quest: QuestRecord): boolean {
  return isCheckpoint(quest) && [quest.meta.nfcRequired, quest.meta.tagRequired].includes(true)
}

/** A checkpoint that requires a tag and has none yet. */
export function needsTag(quest: QuestRecord): boolean {
  const { nfcRequired, nfcID, smartTagID } = quest.meta
  return requiresTag(quest) && !nfcID && (nfcRequired === true || !smartTagID)
}

export function checkpointBefore(quests: QuestRecord[], quest: QuestRecord): QuestRecord | undefined {
  return quests.slice(0, quests.indexOf(quest)).findLast(isCheckpoint)
}

export function possibleInFixedOrder(quests: QuestRecord[], answerOf: AnswerOf): PossibleQuests {
  let isOpen = true
  return {
    quests: quests.filter((quest) => {
      const isPossible = isOpen
      if (quest.questType !== 'headline') isOpen = answerOf(quest).state !== 'unset'
      return isPossible
    }),
  }
}

/** The quests behind a checkpoint with a tag are open only while the member stands there. */
export function possibleInFreeWalk(quests: QuestRecord[], answerOf: AnswerOf): PossibleQuests {
  const passed = quests.filter((quest) => isCheckpoint(quest) && answerOf(quest).state !== 'unset')
  const timeOf = (quest: QuestRecord) => answerOf(quest).createTime ?? 0
  const [activeCp] = [...passed].sort((a, b) => timeOf(b) - timeOf(a))

  let isOpen = true
  return {
    activeCp,
    quests: quests.filter((quest) => {
      if (!isCheckpoint(quest)) return isOpen
      isOpen = quest === activeCp || (passed.includes(quest) && !requiresTag(quest))
      return true
    }),
  }
}

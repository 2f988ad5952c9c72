import type { QuestRecord } from '../records'
import { readChecklist, type WireChecklist } from '../wire'
import { isSameQuest } from './contents'

const questsOf = (checklist?: WireChecklist) => (checklist ? readChecklist(checklist).quests : [])

/** Gives the successors of quests, and leaves the others in `present`. */
function follow(
  former: readonly QuestRecord[],
  present: QuestRecord[],
  originOf: (quest: QuestRecord) => number | undefined,
): Map<QuestRecord, QuestRecord> {
  const isOf = (one: QuestRecord, now: QuestRecord) => {
    const origin = originOf(one)
    return origin !== undefined && [now.ID, now.formerQuestID].includes(origin)
  }
  // Each save gives new IDs, and names only the last ones. After two, a quest is known by its words.
  const hasWordsOf = (one: QuestRecord, now: QuestRecord) =>
    originOf(one) !== undefined && one.quest !== '' && one.quest === now.quest

  const successors = new Map<QuestRecord, QuestRecord>()
  for (const isSuccessor of [isOf, isSameQuest, hasWordsOf]) {
    for (const one of former.filter((quest) => !successors.has(quest))) {
      const index = present.findIndex((now) => isSuccessor(one, now))
      const [successor] = index < 0 ? [] : present.splice(index, 1)
      if (successor) successors.set(one, successor)
    }
  }
  return successors
}

/**
 * Makes edited quests the successors of those that the item has by now, so that their answers carry over. `before` is the
 * checklist that the edit began with: what others have changed in it since is taken over, unless the member has changed it, too.
 * The quests of a draft come without it, and stay as they are.
 */
export function succeed(edited: QuestRecord[], now: WireChecklist, before?: WireChecklist): QuestRecord[] {
  const [present, former] = [questsOf(now), questsOf(before)]
  const originOf = (quest: QuestRecord) => former.find(({ ID }) => ID === quest.ID)
  const successors = follow(former, present, ({ ID }) => ID)
  // A draft's, and those that a try without an answer may have stored already.
  const stored = follow(
    edited.filter((quest) => !originOf(quest)),
    present,
    before ? ({ ID }) => ID : ({ formerQuestID }) => formerQuestID,
  )

  const kept = edited.flatMap((quest) => {
    const origin = originOf(quest)
    const successor = origin ? successors.get(origin) : stored.get(quest)
    if (!origin || !isSameQuest(origin, quest)) return { ...quest, ID: successor?.ID }
    return successor ? { ...successor, key: quest.key } : []
  })
  return [...kept, ...(before ? present : [])]
}

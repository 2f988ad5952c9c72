import type { QuestRecord } from '../records'
import { readChecklist, type WireChecklist } from '../wire'
import { isSameQuest } from './contents'

const questsOf = (checklist?: WireChecklist) => (checklist ? readChecklist(checklist).quests : [])

/**
 * Makes edited quests the successors of those that the item has by now, so that their answers carry over. `before` is the
 * checklist that the edit began with: what others have changed in it since is taken over, unless the member has changed it, too.
 * The quests of a draft come without it, and stay as they are.
 */
export function succeed(edited: QuestRecord[], now: WireChecklist, before?: WireChecklist): QuestRecord[] {
  const [present, former] = [questsOf(now), questsOf(before)]
  const isOf = (origin: number | undefined) => (quest: QuestRecord) =>
    origin !== undefined && [quest.ID, quest.formerQuestID].includes(origin)

  const added = present.filter((quest) => !former.some(({ ID }) => isOf(ID)(quest)))
  /** A try to save it without an answer may have stored a new quest already. */
  function takeStored(quest: QuestRecord): QuestRecord | undefined {
    const index = added.findIndex((one) => isSameQuest(one, quest))
    return index < 0 ? undefined : added.splice(index, 1)[0]
  }

  const kept = edited.flatMap((quest) => {
    const successor = present.find(isOf(before ? quest.ID : quest.formerQuestID)) ?? takeStored(quest)
    const isOwn = !former.some((one) => one.ID === quest.ID && isSameQuest(one, quest))
    if (isOwn) return { ...quest, ID: successor?.ID }
    return successor ? { ...successor, key: quest.key } : []
  })
  return [...kept, ...(before ? added : [])]
}

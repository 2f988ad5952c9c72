/*
 * Sends the texts of an item or a comment to be translated and returns the answers in the order of
 * the texts. The request also names the item, in a form that depends on its type.
 */
import { ajax } from '@/core/http/ajax'
import type { WireNumber } from '@/lib/wire'

export interface TranslatableItem {
  ID?: WireNumber
  zubID?: WireNumber
  itemType?: string
  subjectID?: WireNumber
  taskID?: WireNumber
  dayID?: WireNumber
  workGroupID?: WireNumber
}

interface TranslationSubject {
  /** For a comment, the item that it was written on. */
  item: TranslatableItem
  comment?: { ID: number }
  itemType: string
  isHelpZub?: boolean
}

interface TranslationAnswer {
  translation?: (string | null)[]
}

/**
 * A task is named by its task and day, a work group by `workGroupID`. A comment names its parent
 * and adds its own ID; a parent with a `taskID` counts as a task.
 */
function referenceOf({ item, comment, itemType }: TranslationSubject): object {
  const task = { taskID: item.taskID, dayID: item.dayID, parentType: 'taskDbObject' }
  if (itemType === 'comment') {
    const parent = item.taskID ? task : { ID: item.subjectID, parentType: item.itemType }
    return { ...parent, commentID: comment?.ID }
  }
  if (itemType === 'taskDbObject') return task
  return { ID: itemType === 'qvWorkGroup' ? item.workGroupID : item.ID }
}

/** One translation for each text. A text that the service leaves empty stays as it was. */
export async function translate(subject: TranslationSubject, entryText: string[]): Promise<string[]> {
  const { translation } = await ajax<TranslationAnswer>('ugcTranslation/translate').post({
    item: referenceOf(subject),
    itemType: subject.itemType,
    zubId: subject.item.zubID,
    entryText,
    isHelpZub: subject.isHelpZub ?? false,
  })
  // Texts and answers are paired by index alone, so another count could put a translation on the
  // wrong text. An answer without `translation` fails here too.
  if (translation?.length !== entryText.length) throw new Error('The translation does not match the texts')
  // Takes the first of translation and original that is not empty.
  return entryText.map((text, index) => [translation[index], text].find(Boolean) ?? '')
}

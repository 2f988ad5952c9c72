import { unlessRefused } from '@/core/http/refusals'
import type { SentTry } from '@/ui/fields/openForms'
import { storedList } from '../../unsent/storedList'
import type { TemplateRecord } from '../templateRecord'
import { deleteDraft } from '../templatesApi'

interface SentDraft {
  ID: number
  /** Its form is saved or given up, and it is to go. */
  isOver?: boolean
  /** What was last sent of its form, and may have been saved. */
  tried?: SentTry
}

const marks = storedList<SentDraft>('sentDrafts')

const without = (ID: number) => (list: SentDraft[]) => list.filter((mark) => mark.ID !== ID)

/** Remembers on the phone what has become of a draft's form, so that nobody sends it a second time unasked. */
export const sentDrafts = {
  /** What may have been sent of it. */
  async triedOf(draft: TemplateRecord): Promise<SentTry | undefined> {
    const mark = (await marks.read()).find(({ ID }) => ID === draft.ID)
    return mark && (mark.tried ?? triedElsewhere(draft))
  },

  mark: (mark: SentDraft): Promise<unknown> => marks.update((list) => [...without(mark.ID)(list), mark]),

  /** The mark outlives a removal that fails. */
  async remove(ID: number): Promise<void> {
    void sentDrafts.mark({ ID, isOver: true })
    await unlessRefused(deleteDraft({ ID }))
    await marks.update(without(ID))
  },

  /** Those whose removal has not gone through. */
  async removeOver(): Promise<void> {
    const over = (await marks.read()).filter(({ isOver }) => isOver)
    await Promise.allSettled(over.map(({ ID }) => sentDrafts.remove(ID)))
  },
}

/** It may have been sent, and nobody knows with what words. Its entry then has the hidden item's ID, or a newer one. */
export function triedElsewhere({ itemID }: TemplateRecord): SentTry {
  return { draftID: itemID, newestID: itemID }
}

import { unlessRefused } from '@/core/http/refusals'
import type { SentTry } from '@/ui/fields/openForms'
import { storedList } from '../../unsent/storedList'
import type { TemplateRecord } from '../templateRecord'
import { deleteDraft, isDraft, lookForDraft, type DraftKey } from '../templatesApi'

interface SentDraft extends DraftKey {
  /** The form was saved or given up, and the draft has to go. */
  isOver?: boolean
  /** What was last sent of its form, and may have been saved. */
  tried?: SentTry
}

const marks = storedList<SentDraft>('sentDrafts')

const without = (draft: DraftKey) => (list: SentDraft[]) => list.filter((mark) => !isDraft(mark)(draft))

/** Remembers on the phone what has become of a draft's form, so that nobody sends it a second time unasked. */
export const sentDrafts = {
  /** What may have been sent of the draft's form. */
  async triedOf(draft: TemplateRecord): Promise<SentTry | undefined> {
    const mark = (await marks.read()).find((one) => isDraft(one)(draft))
    return mark && (mark.tried ?? triedElsewhere(draft))
  },

  mark: (draft: SentDraft): Promise<unknown> => marks.update((list) => [...without(draft)(list), draft]),

  /** Deletes it, unless somebody has gone on with it elsewhere. The mark outlives a removal that fails. */
  async remove(draft: DraftKey): Promise<void> {
    void sentDrafts.mark({ ...draft, isOver: true })
    const { present, isOthers } = (await lookForDraft(draft)) ?? { present: draft }
    if (present?.ID && !isOthers) await unlessRefused(deleteDraft(present))
    await marks.update(without(draft))
  },

  /** Those whose removal has not gone through. */
  async removeOver(): Promise<void> {
    const over = (await marks.read()).filter(({ isOver }) => isOver)
    await Promise.allSettled(over.map((draft) => sentDrafts.remove(draft)))
  },
}

/** For a draft that was sent elsewhere, nobody knows with what words. Its entry has the hidden item's ID, or a newer one. */
export function triedElsewhere({ itemID }: DraftKey): SentTry {
  return { draftID: itemID, newestID: itemID }
}

import { unlessRefused } from '@/core/http/refusals'
import { storedList } from '../../unsent/storedList'
import { deleteDraft } from '../templatesApi'

interface SentDraft {
  ID: number
  /** Its form is saved or given up, and it is to go. Otherwise it may have been saved. */
  isOver: boolean
}

const marks = storedList<SentDraft>('sentDrafts')

const without = (ID: number) => (list: SentDraft[]) => list.filter((mark) => mark.ID !== ID)

/** Remembers on the phone what has become of a draft's form, so that nobody sends it a second time unasked. */
export const sentDrafts = {
  has: async (ID: number): Promise<boolean> => (await marks.read()).some((mark) => mark.ID === ID),

  mark: (ID: number, isOver = false): Promise<unknown> =>
    marks.update((list) => [...without(ID)(list), { ID, isOver }]),

  /** The mark outlives a removal that fails. */
  async remove(ID: number): Promise<void> {
    void sentDrafts.mark(ID, true)
    await unlessRefused(deleteDraft({ ID }))
    await marks.update(without(ID))
  },

  /** Those whose removal has not gone through. */
  async removeOver(): Promise<void> {
    const over = (await marks.read()).filter(({ isOver }) => isOver)
    await Promise.allSettled(over.map(({ ID }) => sentDrafts.remove(ID)))
  },
}

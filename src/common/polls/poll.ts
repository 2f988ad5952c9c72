import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { ModalPoll } from './form/modalPoll'
import PollDialog from './form/PollDialog.vue'
import type { PollFormProps } from './form/usePollForm'
import { pollApi, type PollBase } from './pollApi'
import type { PollRecord } from './pollRecord'

/** The poll client of one post. */
export function poll(base: PollBase, subjectID: number) {
  const api = pollApi(base, subjectID)
  return {
    ...api,

    /**
     * Edits the poll, or creates one. The result comes once it is saved. `allowToAll` is the post's `readPublic`, and
     * `readPoll` gives the poll that it has by then.
     */
    openModal(
      existing: PollRecord | null | undefined,
      zubId: number,
      { allowToAll = false, readPoll }: Pick<PollFormProps, 'readPoll'> & { allowToAll?: boolean },
    ): DialogHandle<{ pollItem: ModalPoll }> {
      return dialogs.open(PollDialog, { api, poll: existing ?? undefined, zubId, allowToAll, readPoll })
    },
  }
}

import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { PeopleItem } from '../pickers/people/peopleFacts'
import LikerSheet from './LikerSheet.vue'
import type { ReactionsApi } from './reactionsApi'
import ReactionSummarySheet from './ReactionSummarySheet.vue'

export const reactionSummaryModal = {
  /** Without `activeType` it starts with everybody. */
  open: (config: { reactionsApi: ReactionsApi; activeType?: string }): DialogHandle<void> =>
    dialogs.open(ReactionSummarySheet, config),
}

export const likerModal = {
  /** `obj` is the news post or idea, with its `likedRecipients`. */
  open: (config: { obj: PeopleItem }): DialogHandle<void> => dialogs.open(LikerSheet, config),
}

/*
 * Sends reports, blocks and unblocks to the server, and reads the list of blocks with its IDs
 * turned into numbers. Lifting a block takes the ID of the block itself, not that of the blocked
 * member, so a caller has to look it up in the list first.
 */
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { toList, toNumber, type WireNumber } from '@/lib/wire'

/** What is reported: an item by its type, a comment as "comment.<item type>", or a member as "user". */
export interface ReportEntity {
  entity: string
  /**
   * An item is found by its ID, or by a task together with a day. `commentID` comes on top of
   * either.
   */
  entityMapping: { commentID?: number } & ({ ID: number } | { taskID: number; dayID: number })
}

export interface Block {
  ID: number
  blockedUserID: number
}

export const moderationApi = {
  report: (entity: ReportEntity, reason: string) =>
    ajax('/moderation/report')
      .post({ ...entity, reason })
      .then(ensureSuccess),

  async list(): Promise<Block[]> {
    const { blocked } = await ajax<{ blocked?: Record<keyof Block, WireNumber>[] }>('moderation/block/list')
      .get()
      .then(ensureNotRefused)
    return toList(blocked).map((block) => ({
      ID: toNumber(block.ID),
      blockedUserID: toNumber(block.blockedUserID),
    }))
  },

  block: (userID: number) =>
    ajax('/moderation/block').post({ userID, reason: 'blocked' }).then(ensureNotRefused),

  unblock: (blockID: number) => ajax('/moderation/unblock').post({ blockID }).then(ensureNotRefused),
}

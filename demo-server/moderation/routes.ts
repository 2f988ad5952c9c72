/*
 * Takes reports of content and manages the list of members whom somebody has blocked. A report has
 * to give a reason and name its subject. Blocks belong to the member who made them: listing and
 * lifting touch only the caller's own.
 */
import type { Api } from '../api'
import { memberOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import { blocksOf, hasBlocked } from './blocks'

export function moderationRoutes(api: Api): void {
  const { demo } = api
  const blocks = blocksOf(demo)

  api.post('moderation/report', ({ body }) => {
    const mapping = body.record('entityMapping')
    if (!body.has('reason')) badRequest('a reason is required')
    if (!mapping.has('ID') && !mapping.has('taskID')) badRequest('entityMapping names nothing')
    // For a comment the ID of its subject is not enough; the comment itself must be named as well.
    if (body.text('entity').startsWith('comment.') && !mapping.has('commentID'))
      badRequest('commentID is required')
    return { success: true }
  })

  api.get('moderation/block/list', ({ userID }) => ({
    success: true,
    blocked: blocks.all.filter((block) => block.userID === userID),
  }))

  api.post('moderation/block', ({ body, userID }) => {
    const blockedUserID = memberOf(demo, body.number('userID')).ID
    if (blockedUserID === userID) refuse('self', { message: 'You cannot block yourself.' })
    if (hasBlocked(demo, userID, blockedUserID)) {
      refuse('blocked', {
        placeholderMessage: '%blockedUser is already blocked.',
        placeholderUserID: blockedUserID,
      })
    }
    // The counter only goes up, so the ID of a lifted block is not given out again.
    blocks.all.push({ ID: ++blocks.lastID, userID, blockedUserID })
    return { success: true }
  })

  api.post('moderation/unblock', ({ body, userID }) => {
    // A block made by somebody else counts as not found, so a member cannot lift it by its ID.
    const index = blocks.all.findIndex(
      (block) => block.ID === body.number('blockID') && block.userID === userID,
    )
    if (index < 0) refuse('not found', { message: 'This block does not exist.' })
    blocks.all.splice(index, 1)
    return { success: true }
  })
}

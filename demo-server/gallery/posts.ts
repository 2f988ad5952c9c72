/*
 * Registers one sample post with its reactions and its comment thread. Both are seeded in the demo
 * state once, at registration; the GET handler then reads that state again on each request, so the
 * pools it returns are built for the member who asks. KEY has to be the same in seeding, reading
 * and serving, or comments would land in another thread than the one shown.
 */
import type { Api } from '../api'
import { HOUR, now } from '../clock'
import { seedThread } from '../comments/seed'
import { serveComments } from '../comments/serveComments'
import { embedComments, threadOf } from '../comments/store'
import { USER, ZUB } from '../hotel/ids'
import { embedReactions, reactionsTo } from '../reactions/store'
import { refuse } from '../refusals'

const { manager, reception, technician, attendant, supervisor, dispatcher } = USER

const ID = 1
const KEY = `moments:${ID}` as const
const TEAM = [manager, reception, technician, attendant, supervisor, dispatcher]

/** A moment, to carry the component gallery's reactions. */
export function samplePostRoutes(api: Api): void {
  const { demo } = api
  const createTime = now() - 5 * HOUR
  const title = 'A hundred rooms before noon. Thank you, housekeeping!'
  reactionsTo(demo, `moment:${ID}`).set(reception, 1).set(technician, 1).set(attendant, 2)
  seedThread(demo, threadOf(demo, KEY), createTime, [[reception, 'Not one guest had to wait today.']])

  // Each comment brings the reactions stored under its own ID. The comment prefix keeps them apart
  // from those of the moment, which may have the same number.
  const commentPool = (viewerID: number) =>
    embedComments(demo, KEY, viewerID, (comment) => ({
      subjectReactionPool: embedReactions(demo, `comment:${comment.ID}`, viewerID),
    }))

  api.get('gallery/posts/moments', ({ userID }) => ({
    ID,
    title,
    commentPool: commentPool(userID),
    subjectReactionPool: embedReactions(demo, `moment:${ID}`, userID),
  }))

  serveComments(api, 'moments', ({ body, userID }) => ({
    key: KEY,
    item: { itemType: 'moment', itemID: ID, zubID: ZUB.city, title, authorID: manager, createTime },
    concernedIDs: body.number('subjectID') === ID ? TEAM : refuse('not found'),
    mayClose: userID === manager,
    // The comments are sent back only when the request sets includeMoment.
    answer: () => (body.flag('includeMoment') ? { moment: { commentPool: commentPool(userID) } } : {}),
  }))
}

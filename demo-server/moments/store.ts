/*
 * Keeps a demo's moments in memory and turns each into the two shapes that other code asks for: an
 * item for lists and notices, and the full record as one viewer gets it. Comments, reactions and
 * attachments have stores of their own and are joined in when a record is built, by the key from
 * `poolKeyOf` or by the pool ID. Rights are worked out at the time of asking, so a moment holds
 * none.
 */
import type { WireMoment } from '@/posts/moments/momentRecord'
import { countComments, embedComments, threadOf, type PoolKey } from '../comments/store'
import { hasRight, memberOf, membersOfZub } from '../hotel/hotel'
import type { DemoItem } from '../items/registry'
import { embedReactions } from '../reactions/store'
import { defineState, type Demo } from '../state'
import { plainText } from '../tasks/names'
import { embedAttachments } from '../uploads/pools'

export interface DemoMoment {
  ID: number
  zubID: number
  createrID: number
  createTime: number
  text: string
  poolID: number
  /** Members who have asked to hear of it, and those who want to hear no more. */
  observerIDs: number[]
  ignorerIDs: number[]
}

/** Oldest first. */
export const momentsOf = defineState(() => ({ lastID: 0, list: new Array<DemoMoment>() }))

export function addMoment(
  demo: Demo,
  fields: Omit<DemoMoment, 'ID' | 'observerIDs' | 'ignorerIDs'>,
): DemoMoment {
  const state = momentsOf(demo)
  // The ID and the empty lists come after the spread, so fields of the same names that slip in
  // with `fields` cannot replace them. The first moment gets ID 1.
  const moment = { ...fields, ID: ++state.lastID, observerIDs: [], ignorerIDs: [] }
  state.list.push(moment)
  return moment
}

export const poolKeyOf = ({ ID }: Pick<DemoMoment, 'ID'>): PoolKey => `moment:${ID}`

export const mayRead = (demo: Demo, { zubID }: DemoMoment, userID: number) =>
  hasRight(memberOf(demo, userID), zubID, 'moment', 'read')

const commentersOf = (demo: Demo, moment: DemoMoment) =>
  threadOf(demo, poolKeyOf(moment)).comments.map(({ createrID }) => createrID)

/** Who hears of what happens to it. */
export function concernedBy(demo: Demo, moment: DemoMoment): number[] {
  const all = new Set([moment.createrID, ...moment.observerIDs, ...commentersOf(demo, moment)])
  // Ignoring outweighs the rest: even the creator hears nothing once they are among the ignorers.
  return [...all].filter((ID) => !moment.ignorerIDs.includes(ID))
}

/** The members who can read what is posted in the zub. */
export const readersIn = (demo: Demo, zubID: number): number[] =>
  membersOfZub(demo, zubID)
    .filter((member) => hasRight(member, zubID, 'moment', 'read'))
    .map(({ ID }) => ID)

export function toDemoItem(demo: Demo, moment: DemoMoment): DemoItem {
  // A text of up to 60 characters is its own title. One of 61 is cut to 57 and gets three dots, so
  // no title exceeds 60.
  const text = plainText(moment.text)
  return {
    itemType: 'moment',
    itemID: moment.ID,
    zubID: moment.zubID,
    title: text.length > 60 ? `${text.slice(0, 57).trim()}...` : text || 'A photo',
    text,
    authorID: moment.createrID,
    createTime: moment.createTime,
    isVisibleTo: (userID) => mayRead(demo, moment, userID),
  }
}

export function toWire(demo: Demo, moment: DemoMoment, viewerID: number): WireMoment {
  const { ID, zubID, createrID, createTime, text, poolID, observerIDs, ignorerIDs } = moment
  const key = poolKeyOf(moment)
  const commenters = commentersOf(demo, moment)
  // One record per member, whatever their number of parts: a creator who also comments gets
  // "creater,commenter".
  const roles = [...new Set([createrID, ...observerIDs, ...commenters, ...ignorerIDs])].map((objID) => ({
    objID,
    roles: [
      objID === createrID && 'creater',
      observerIDs.includes(objID) && 'observer',
      commenters.includes(objID) && 'commenter',
      ignorerIDs.includes(objID) && 'ignorer',
    ]
      .filter(Boolean)
      .join(','),
  }))
  // An admin may delete and close the moments of others, but editing stays with the creator.
  const isOwner = createrID === viewerID || Boolean(memberOf(demo, viewerID).record.isAdmin)
  return {
    ID,
    zubID,
    createrID,
    createTime,
    text,
    roles,
    ...embedAttachments(demo, poolID),
    attachementPoolID: poolID,
    commentPool: embedComments(demo, key, viewerID, (comment) => ({
      subjectReactionPool: embedReactions(demo, `comment:${comment.ID}`, viewerID),
    })),
    commentCount: countComments(demo, key),
    commentsClosed: !threadOf(demo, key).isOpen,
    subjectReactionPool: embedReactions(demo, `moment:${ID}`, viewerID),
    currentUserRights: {
      comment: threadOf(demo, key).isOpen,
      ignore: true,
      delete: isOwner,
      close: isOwner,
      edit: createrID === viewerID,
    },
  }
}

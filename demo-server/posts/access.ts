/*
 * Works out what a member may do with a post and who hears of it. Both rest on the recipients,
 * which are found anew each time, as are the rights. A planned post therefore becomes readable
 * when its time comes, without anything being stored.
 */
import type { PostKind } from '@/posts/post/postKinds'
import type { Call } from '../api'
import { now } from '../clock'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { Refusal } from '../refusals'
import type { Demo } from '../state'
import { membersOf } from '../tasks/access'
import { findPost, isHidden, type DemoPost } from './store'

export type PostRight = 'read' | 'comment' | 'edit' | 'delete' | 'state' | 'prepare'

/** Its recipients: the chosen members, those of the chosen groups, or everybody. */
export function recipientIDsOf(demo: Demo, post: DemoPost): number[] {
  // A handover keeps to its chosen recipients even when everybody may read it.
  const isForAll = post.readPublic === 2 && post.kind !== 'handover'
  const chosen = membersOf(demo, post.zubID, isForAll ? { ...post.recipients, all: true } : post.recipients)
  // Those from outside are barred from the posts.
  return chosen.filter((ID) => memberOf(demo, ID).role !== 'outside')
}

export function rightsOn(demo: Demo, post: DemoPost, userID: number): Record<PostRight, boolean> {
  const member = memberOf(demo, userID)
  const isInZub = zubIDsOf(member).includes(post.zubID)
  // Being creator or admin counts only within the member's own zubs.
  const isOwner = isInZub && (post.createrID === userID || Boolean(member.record.isAdmin))
  const isRecipient = recipientIDsOf(demo, post).includes(userID)
  const isReader =
    isRecipient ||
    (post.readPublic > 0 && member.role !== 'outside') ||
    member.groupIDs.some((ID) => post.additionalReaders.includes(ID))
  const isOut = post.createTime <= now() && !post.isDraft
  // Owners come first, so they can read their drafts and planned posts, which are closed to others
  // until out.
  const read = isOwner || (isInZub && isOut && (isReader || isHidden(post)))
  // Recipients may edit if the post allows it; those who can merely read it may not.
  const edit = isOwner || (read && isRecipient && post.recipientEdit)
  return {
    read,
    edit,
    comment: read,
    delete: isOwner,
    state: read && hasRight(member, post.zubID, 'idea', 'state'),
    prepare: hasRight(member, post.zubID, post.kind, 'prepare'),
  }
}

export const mayRead = (demo: Demo, post: DemoPost, userID: number): boolean =>
  rightsOn(demo, post, userID).read

/** The post that a request names, if the member holds the right. */
export function requestedPost(
  demo: Demo,
  kind: PostKind,
  ID: number,
  { userID }: Pick<Call, 'userID'>,
  right: PostRight = 'read',
): DemoPost {
  const post = findPost(demo, kind, ID)
  // Has to come first, as rights can be worked out only for a post that exists.
  if (!post) throw new Refusal(404, { success: false, error: 'not found' })
  if (!rightsOn(demo, post, userID)[right]) throw new Refusal(401, { success: false, error: 'no access' })
  return post
}

/** Who hears of what happens to the post. */
export function concernedBy(demo: Demo, post: DemoPost): number[] {
  // The creator is added even when not a recipient, but ignoring the post outweighs both.
  const all = new Set([post.createrID, ...recipientIDsOf(demo, post)])
  return [...all].filter((ID) => !post.ignorerIDs.includes(ID))
}

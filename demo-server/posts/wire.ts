/*
 * Turns stored posts into the shapes that other parts of the demo and the client read. toEntry
 * builds what a listing needs for one viewer, and toPostDetail starts from that entry, then
 * replaces or adds what only a detail shows. Comments, polls and guest talks are not kept in the
 * post: they are looked up under the key from poolKeyOf. The fields differ by kind, above all for
 * recipients and roles, so a change for one kind should be checked against the branches for the
 * others. Nothing here writes to the post.
 */
import type { WirePost } from '@/posts/post/postRecord'
import { embedChecklist } from '../checklists/store'
import { DAY, now } from '../clock'
import { embedComments, poolOf, threadOf, type PoolKey } from '../comments/store'
import { zubOf } from '../hotel/hotel'
import { GUEST } from '../hotel/ids'
import type { DemoItem } from '../items/registry'
import { embedPoll } from '../polls/store'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { attachmentsOf } from '../uploads/pools'
import { mayRead, recipientIDsOf } from './access'
import type { DemoPost } from './store'

/**
 * Handover 12 has the key "handover:12". Whoever stores or looks up comments or a poll must build
 * the key here, or the two will not meet.
 */
export const poolKeyOf = ({ kind, ID }: DemoPost): PoolKey => `${kind}:${ID}`

export function toDemoItem(demo: Demo, post: DemoPost): DemoItem {
  return {
    itemType: post.kind,
    itemID: post.ID,
    zubID: post.zubID,
    title: post.title,
    text: plainText(post.text),
    authorID: post.createrID,
    createTime: post.createTime,
    // Both are asked when called, so they follow later changes to the post. Title and text above
    // are copied now and do not.
    isVisibleTo: (userID) => mayRead(demo, post, userID),
    isOver: () => isOver(demo, post),
  }
}

/**
 * A mark in unreadFor outweighs an existing read time, so a post can be unread again without
 * losing when it was read.
 */
export const isUnread = (post: DemoPost, userID: number): boolean =>
  !post.readTimes[userID] || post.unreadFor.includes(userID)

export const commentsOn = (demo: Demo, post: DemoPost) =>
  poolOf(demo, poolKeyOf(post)).threads.flatMap(({ comments }) => comments)

/**
 * The post's own time is the floor, so a post without edits or comments still has a last action.
 */
export const lastAction = (demo: Demo, post: DemoPost) =>
  Math.max(
    post.createTime,
    post.updateHistory.at(-1)?.createTime ?? 0,
    ...commentsOn(demo, post).map(({ createTime }) => createTime),
  )

/** Whether it has ended: at its time, or after so many days without activity. */
function isOver(demo: Demo, post: DemoPost): boolean {
  const { deactivate, deactivateOn, deactivateActivity } = post
  // With 'activity' the end moves: at 3 days, a post last commented on day 10 ends on day 13, and
  // a new comment on day 12 shifts that to day 15. Otherwise deactivateOn counts, where 0 means no
  // end.
  const end = deactivate === 'activity' ? lastAction(demo, post) + deactivateActivity * DAY : deactivateOn
  return deactivate !== '' && end > 0 && end < now()
}

export const isArchived = (demo: Demo, post: DemoPost, userID: number): boolean =>
  post.archiverIDs.includes(userID) || isOver(demo, post)

/** The members' roles, in the fields that each kind has for them. */
function rolesOf(demo: Demo, post: DemoPost): Partial<WirePost> {
  // The keys come out as strings. News sends them so, as objID, while an idea turns them back into
  // numbers.
  const liked = Object.entries(post.likes)
  if (post.kind !== 'handover') {
    const isNews = post.kind === 'news'
    return {
      likedRecipients: liked.map(([ID, createTime]) =>
        isNews
          ? { objID: ID, objType: 'projectUser', roles: ['liker'], createTime }
          : { recipientID: Number(ID), recipientType: 'projectUser', roles: ['liker'], createTime },
      ),
      ignoreEntities: Object.fromEntries(post.ignorerIDs.map((ID) => [ID, ['IGNORER']])),
    }
  }
  const recipients = recipientIDsOf(demo, post)
  // The set gives each member one entry, with the author first, however many roles apply. With
  // author 5, recipients 5 and 7 and ignorer 7, member 5 gets creater and recipient, and member 7
  // gets recipient and ignorer.
  const roles = [...new Set([post.createrID, ...recipients, ...post.ignorerIDs])].map((userID) => ({
    userID,
    recipientType: 'projectUser',
    roles: [
      userID === post.createrID && 'creater',
      recipients.includes(userID) && 'recipient',
      post.ignorerIDs.includes(userID) && 'ignorer',
    ].filter((role) => typeof role === 'string'),
    readTime: post.readTimes[userID] ?? null,
    latestReadTime: post.readTimes[userID] ?? null,
  }))
  return { roles }
}

function recipientsOf({ kind, recipients }: DemoPost): WirePost['recipients'] {
  // An idea sends two plain lists of IDs, the other kinds one list in which each entry names its
  // type, groups first.
  if (kind === 'idea') return { user: recipients.user, groups: recipients.group }
  return [
    ...recipients.group.map((recipientID) => ({ recipientType: 'group', recipientID })),
    ...recipients.user.map((recipientID) => ({ recipientType: 'projectUser', recipientID })),
  ]
}

/** Of a listing's entry, the comments are only counted. */
function commentCounts(demo: Demo, post: DemoPost): WirePost['commentPool'] {
  const { ID, threads } = poolOf(demo, poolKeyOf(post))
  return {
    ID,
    threads: threads.map((thread) => ({
      ID: thread.ID,
      type: thread.type,
      open: Number(thread.isOpen),
      commentCount: thread.comments.length,
    })),
  }
}

/** A post as listings send it to this member. */
export function toEntry(demo: Demo, post: DemoPost, viewerID: number): WirePost {
  const { ID, kind, zubID, title, text, tags, createTime, createrID, readPublic, type, templateID } = post
  return {
    ID,
    itemType: kind,
    zubID,
    title,
    text,
    tags,
    createTime,
    createrID,
    readPublic,
    type,
    templateID,
    new: isUnread(post, viewerID) ? '1' : '0',
    hasArchived: isArchived(demo, post, viewerID),
    recipients: recipientsOf(post),
    commentPool: commentCounts(demo, post),
    attachementPoolID: post.poolID ?? null,
    ...rolesOf(demo, post),
    ...(kind === 'idea' && {
      categoryID: post.categoryID,
      currentStatus: post.status.color,
      status: { createTime: post.status.createTime, reason: post.status.reason },
    }),
    ...(kind === 'handover' && { apiType: post.apiType ?? null }),
  }
}

const HANDOVER_ACTIONS = {
  customerAlliance: [
    { action: 'thank', name: 'Thank the guest' },
    {
      action: 'reply',
      name: 'Reply to the review',
      fields: [
        { field: 'reply', name: 'Your reply', type: 'text' },
        { field: 'signature', name: 'Signature', type: 'string', optional: true },
        { field: 'isPublic', name: 'Show the reply to everybody', type: 'bool' },
        {
          field: 'copyTo',
          name: 'Send a copy to',
          type: 'user_group',
          optional: true,
          meta: { freetext: 1, selectUsers: 1, selectGroups: 1 },
        },
      ],
    },
  ],
}

/** What the messenger tells of the hotel's own messages to a guest. */
function messengerInformationOf(demo: Demo, post: DemoPost): WirePost['messengerInformation'] {
  if (!post.guestName) return null
  const { comments } = threadOf(demo, poolKeyOf(post), 'BOT')
  // Only the hotel's side has a delivery status, so the guest's messages are left out. A message
  // sent at second 100 counts as delivered at 102.
  const own = comments.filter(({ createrID }) => createrID !== GUEST)
  return {
    userName: post.guestName,
    hotelName: zubOf(demo, post.zubID).name,
    commentStatus: Object.fromEntries(
      own.map(({ ID, createTime }) => [ID, { sent: createTime, delivered: createTime + 2 }]),
    ),
  }
}

function handoverExtras(demo: Demo, post: DemoPost): Partial<WirePost> {
  // The responses come beside the checklist and are moved into it. If there is no checklist, they
  // are dropped with it.
  const { checklist, clResponses } = embedChecklist(demo, post.checklistID, { handoverID: post.ID })
  return {
    checklist: checklist && { ...checklist, responses: clResponses },
    additionalReaders: post.additionalReaders.map((recipientID) => ({ recipientType: 'group', recipientID })),
    messengerInformation: messengerInformationOf(demo, post),
    actionResults: post.jobs.map(({ ID, status }) => ({ job: { ID, status } })),
    actions: post.apiType === 'customerAlliance' ? HANDOVER_ACTIONS.customerAlliance : [],
  }
}

/** The same with all that a detail shows. */
export function toPostDetail(demo: Demo, post: DemoPost, viewerID: number): WirePost {
  // The entry must be spread first: its commentPool holds only counts and is replaced by the full
  // comments.
  const { deactivate, deactivateOn, deactivateActivity, deactivateTime, recipientEdit } = post
  return {
    ...toEntry(demo, post, viewerID),
    deactivate,
    deactivateOn,
    deactivateActivity,
    deactivateTime,
    recipientEdit,
    commentPool: embedComments(demo, poolKeyOf(post), viewerID),
    poll: embedPoll(demo, poolKeyOf(post), viewerID),
    previousReadTime: post.readTimes[viewerID] ?? null,
    ...(post.kind === 'handover' && handoverExtras(demo, post)),
  }
}

export const filesOf = (demo: Demo, post: DemoPost) => attachmentsOf(demo, post.poolID)

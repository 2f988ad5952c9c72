/*
 * Fills a demo with its first posts and with the traces that members have left on them. Each
 * sketch passes through add, which stores the post first, since likes, poll, comments and
 * notifications all hang on its ID or its pool key. tellPast comes last, because it reads the
 * finished thread back to tell of each comment.
 */
import type { PostKind } from '@/posts/post/postKinds'
import { HOUR } from '../../clock'
import { seedThread } from '../../comments/seed'
import { threadOf } from '../../comments/store'
import { addPicture } from '../../files/store'
import { ZUB } from '../../hotel/ids'
import { pastOf } from '../../notifications/past'
import { nextPollID, pollsOf } from '../../polls/store'
import type { Demo } from '../../state'
import { plainText } from '../../tasks/names'
import { createPool } from '../../uploads/pools'
import { concernedBy, recipientIDsOf } from '../access'
import { addPost, type DemoPost } from '../store'
import { poolKeyOf, toDemoItem } from '../wire'
import { withHandoverChecklist } from './handoverChecklist'
import { handovers } from './handovers'
import { ideas } from './ideas'
import { news } from './news'
import type { PostSketch } from './sketch'

const CREATED = { news: 'posted this', idea: 'had this idea', handover: 'handed this over' }

function seedPoll(demo: Demo, post: DemoPost, { answers, ...poll }: NonNullable<PostSketch['poll']>): void {
  const { createrID, createTime } = post
  // Answers draw their IDs before the poll does, from the same source. The voterIDs here are those
  // who voted; the poll's own voterIDs further down are all recipients.
  const listed = answers.map(([text, voterIDs]) => ({ ID: nextPollID(demo), text, voterIDs }))
  pollsOf(demo).set(poolKeyOf(post), {
    ID: nextPollID(demo),
    createrID,
    createTime,
    deadline: createTime + 9 * 24 * HOUR,
    reminder: null,
    text: '',
    choice: 1,
    anonymous: false,
    ...poll,
    answers: listed.map(({ ID, text }) => ({ ID, text })),
    voterIDs: recipientIDsOf(demo, post),
    replies: listed.flatMap(({ ID: answerID, voterIDs }) =>
      voterIDs.map((userID) => ({ userID, answerID, createTime: createTime + HOUR })),
    ),
  })
}

/** What the stream and the first notifications tell of the post. */
function tellPast(demo: Demo, post: DemoPost): void {
  const item = toDemoItem(demo, post)
  // Worked out once, so that the post and its comments are told to the same members.
  const toldIDs = concernedBy(demo, post)
  pastOf(demo).push(
    {
      item,
      toldIDs,
      actorID: post.createrID,
      time: post.createTime,
      actionType: 'create',
      text: CREATED[post.kind],
    },
    ...threadOf(demo, poolKeyOf(post)).comments.map(({ createrID, createTime, text, isReplyTo }) => ({
      item,
      toldIDs,
      actorID: createrID,
      time: createTime,
      actionType: 'addComment',
      text: isReplyTo ? 'replied' : 'commented',
      quote: plainText(text),
    })),
  )
}

function add(demo: Demo, kind: PostKind, sketch: PostSketch): void {
  const {
    photos,
    comments,
    likedBy = [],
    readBy = [],
    poll,
    state,
    hasChecklist,
    guestTalk,
    ...content
  } = sketch
  const files = photos?.map((photo) => addPicture(demo, ...photo))
  const attached = hasChecklist ? withHandoverChecklist(demo, files) : { poolID: createPool(demo, files) }
  // ZUB.city stands before the content, so a sketch with its own zubID wins, while kind and the
  // pool cannot be overridden.
  const post = addPost(demo, { zubID: ZUB.city, ...content, kind, ...attached })
  const seenAt = post.createTime + HOUR / 2
  for (const ID of readBy) post.readTimes[ID] = seenAt
  for (const ID of likedBy) post.likes[ID] = seenAt
  if (state) {
    const [color, reason] = state
    // The answer comes eight hours after the post, so a sketch younger than that would get a
    // status from the future. The youngest idea with a state is 73 hours old.
    post.status = { color, reason, userID: post.createrID, createTime: post.createTime + 8 * HOUR }
  }
  if (poll) seedPoll(demo, post, poll)
  if (comments) seedThread(demo, threadOf(demo, poolKeyOf(post)), post.createTime, comments)
  if (guestTalk) seedThread(demo, threadOf(demo, poolKeyOf(post), 'BOT'), post.createTime, guestTalk)
  tellPast(demo, post)
}

export function seedPosts(demo: Demo): void {
  // All kinds share one counter: if it starts at 0, the news get IDs 1 to 9 and the ideas 10 to
  // 16.
  for (const sketch of news()) add(demo, 'news', sketch)
  for (const sketch of ideas()) add(demo, 'idea', sketch)
  for (const sketch of handovers()) add(demo, 'handover', sketch)
}

/*
 * Mounts the post API for news, ideas and handovers from one set of route builders. postRoutes
 * seeds the posts, then registers the routes of each kind, with paths and optional features taken
 * from KINDS; the extra routes for ideas and handovers come last. Requests for a single post get
 * it from requestedPost, together with the right that the action needs, and then change the stored
 * object in place. What a member has done with a post is kept on the post itself, in readTimes,
 * unreadFor, archiverIDs, ignorerIDs and likes.
 */
import type { PostKind } from '@/posts/post/postKinds'
import type { Api, Call } from '../api'
import { now } from '../clock'
import { serveComments } from '../comments/serveComments'
import { GROUP, ZUB } from '../hotel/ids'
import { registerItems } from '../items/registry'
import { markRead } from '../notifications/notify'
import { pageOf } from '../paging'
import { servePolls } from '../polls/servePolls'
import { badRequest } from '../refusals'
import { isLocked } from '../writeLocks/routes'
import { concernedBy, recipientIDsOf, requestedPost, rightsOn, type PostRight } from './access'
import { handoverRoutes } from './handoverRoutes'
import { ideaRoutes } from './ideaRoutes'
import { KINDS } from './kinds'
import { listPosts } from './listing'
import { postPdfRoutes } from './pdfRoutes'
import { saveRoutes } from './saveRoutes'
import { seedPosts } from './seed/seedPosts'
import { isHidden, postsOf, removePost, type DemoPost } from './store'
import { hostPostTemplates } from './templates'
import { filesOf, poolKeyOf, toDemoItem, toEntry, toPostDetail } from './wire'

function readRoutes(api: Api, kind: PostKind): void {
  const { demo } = api
  const { base, listField } = KINDS[kind]

  api.post(`${base}.json`, ({ body, userID }) => {
    const { entries, ...paging } = pageOf(listPosts(demo, kind, userID, body), body)
    return { success: true, [listField]: entries.map((post) => toEntry(demo, post, userID)), ...paging }
  })

  api.get(`${base}.json/:postID`, (call) => {
    const { params, query, userID } = call
    const post = requestedPost(demo, kind, params.number('postID'), call)
    const background = query.flag('background')
    // Put together before the reading is noted, so the detail is worked out from the state before
    // this request. Only the new field runs ahead and is set to '0', unless the request is a
    // background one.
    const answer = {
      success: true,
      [kind]: { ...toPostDetail(demo, post, userID), ...(!background && { new: '0' }) },
      attachements: filesOf(demo, post),
      updateHistory: post.updateHistory,
      currentUserRights: rightsOn(demo, post, userID),
      isLocked: isLocked(demo, kind, post.ID, userID),
      background,
    }
    // A background request does not count as reading: the read time, the unread mark and the
    // notification stay as they are.
    if (!background) {
      post.readTimes[userID] = now()
      post.unreadFor = post.unreadFor.filter((ID) => ID !== userID)
      markRead(demo, userID, toDemoItem(demo, post))
    }
    return answer
  })

  api.get(`${base}.json/:postID/rights`, (call) => {
    const post = requestedPost(demo, kind, call.params.number('postID'), call)
    const { read, edit, comment, delete: mayDelete } = rightsOn(demo, post, call.userID)
    return {
      success: true,
      itemRights: { read, comment, edit, delete: mayDelete },
      globalRights: { read: true },
    }
  })

  api.post(`${base}/alwaysAllowedToRead`, ({ body }) => {
    // Any zub other than the city gets the admin group of the resort.
    const admins = body.number('zubID') === ZUB.city ? GROUP.admin : GROUP.resortAdmin
    return { success: true, notPublicRead: { user: [], groups: [admins] } }
  })
}

const without = (IDs: number[], userID: number) => IDs.filter((ID) => ID !== userID)
/**
 * Takes the ID out before adding it, so it is in the list once however often an action is
 * repeated: 7 put into [4, 7, 9] gives [4, 9, 7].
 */
const withThis = (IDs: number[], userID: number) => [...without(IDs, userID), userID]

function changeRoutes(api: Api, kind: PostKind): void {
  const { demo } = api
  const { base, hasArchive, hasLikes } = KINDS[kind]
  type Change = (post: DemoPost, userID: number) => void

  /**
   * Adds an action. A GET applies it to the post in the path; a POST applies it to all posts that the body lists, and
   * its path names the first of them.
   */
  function change(
    action: string,
    apply: Change,
    { right, isBulk = false }: { right?: PostRight; isBulk?: boolean } = {},
  ) {
    // Every ID of a bulk request passes through requestedPost with the same right as a single one.
    const carryOut = (ID: number, call: Call) =>
      apply(requestedPost(demo, kind, ID, call, right), call.userID)
    api.get(`${base}/${action}/:postID`, (call) => {
      carryOut(call.params.number('postID'), call)
      return { success: true }
    })
    if (!isBulk) return
    api.post(`${base}/${action}/:postID`, (call) => {
      const IDs = call.body.numbers(`${kind}List`)
      // A POST to ideas/markUnread/12 must carry an ideaList that begins with 12, such as [12,
      // 15]. An empty list is refused too, because its first entry is undefined.
      if (IDs[0] !== call.params.number('postID')) badRequest('the path must name the first selected post')
      for (const ID of IDs) carryOut(ID, call)
      return { success: true }
    })
  }

  change('delete', (post) => removePost(demo, post), { right: 'delete' })
  change('observe', (post, userID) => {
    post.ignorerIDs = without(post.ignorerIDs, userID)
    // Asked after the member has stopped ignoring the post, so that someone whom concernedBy
    // already names is not added as a recipient as well.
    if (!concernedBy(demo, post).includes(userID)) post.recipients.user.push(userID)
  })
  change('markUnread', (post, userID) => void (post.unreadFor = withThis(post.unreadFor, userID)), {
    isBulk: true,
  })
  // Ideas get the GET for a single post too, but no bulk route, as their hasArchive is false.
  change('unarchive', (post, userID) => void (post.archiverIDs = without(post.archiverIDs, userID)), {
    isBulk: hasArchive,
  })
  if (hasArchive) {
    const archive: Change = (post, userID) => {
      post.archiverIDs = withThis(post.archiverIDs, userID)
      markRead(demo, userID, toDemoItem(demo, post))
    }
    change('archive', archive, { isBulk: true })
  }

  for (const action of ['ignore', 'unignore']) {
    api.post(`${base}/${action}`, (call) => {
      const post = requestedPost(demo, kind, call.body.number('id'), call)
      const list = action === 'ignore' ? withThis : without
      post.ignorerIDs = list(post.ignorerIDs, call.userID)
      return { success: true }
    })
  }

  if (hasLikes) {
    api.get(`${base}/like`, (call) => {
      const post = requestedPost(demo, kind, call.query.number(`${kind}ID`), call)
      // Likes map a member's ID to the time of the like. If there is an entry, the post keeps only
      // the others, so the same request switches a like on and off.
      const { [call.userID]: liked, ...others } = post.likes
      post.likes = liked ? others : { ...others, [call.userID]: now() }
      return { success: true }
    })
  }
}

function extraRoutes(api: Api, kind: PostKind): void {
  const { demo } = api
  const { base } = KINDS[kind]
  // Finds the post that a comment or poll request is about. The key must stay the one from
  // poolKeyOf, because the listings and the ideas export count comments by it.
  const hostOf = (call: Call) => {
    const post = requestedPost(demo, kind, call.body.number('subjectID'), call)
    const item = toDemoItem(demo, post)
    return { post, item, key: poolKeyOf(post) }
  }

  serveComments(api, base, (call) => {
    const { post, ...host } = hostOf(call)
    return {
      ...host,
      concernedIDs: concernedBy(demo, post),
      mayClose: rightsOn(demo, post, call.userID).delete,
      // Being mentioned in a comment ends a member's ignoring of the post.
      onMention: (userIDs) => {
        post.ignorerIDs = post.ignorerIDs.filter((ID) => !userIDs.includes(ID))
      },
    }
  })
  // Polls concern the recipients alone, whereas comments go by concernedBy.
  servePolls(api, base, (call) => {
    const { post, ...host } = hostOf(call)
    return { ...host, concernedIDs: recipientIDsOf(demo, post) }
  })
}

/** News, ideas and handovers. */
export function postRoutes(api: Api): void {
  const { demo } = api
  seedPosts(demo)
  hostPostTemplates(demo)
  // Passed as a function, so each call reads the posts of that moment. The empty array makes
  // flatMap drop a hidden post.
  registerItems(demo, () => postsOf(demo).flatMap((post) => (isHidden(post) ? [] : toDemoItem(demo, post))))
  for (const kind of ['news', 'idea', 'handover'] as const) {
    readRoutes(api, kind)
    changeRoutes(api, kind)
    extraRoutes(api, kind)
    saveRoutes(api, kind)
    postPdfRoutes(api, kind)
  }
  ideaRoutes(api)
  handoverRoutes(api)
}

/*
 * Picks and orders the posts for listings, searches and exports. Both exported functions start
 * from visiblePosts, which leaves out hidden posts and those the member may not read, so filters
 * can only narrow that set. listPosts turns the query into three rules, for area and involvement,
 * for person and group, and for single fields, and keeps a post when all three hold. searchPosts
 * matches words instead. Both sort a filtered copy, so the store keeps its own order.
 */
import type { PostKind } from '@/posts/post/postKinds'
import { dayOfText, now } from '../clock'
import { countComments } from '../comments/store'
import type { Fields } from '../fields'
import { badRequest } from '../refusals'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { mayRead, recipientIDsOf } from './access'

import { isHidden, postsOf, type DemoPost } from './store'
import { commentsOn, isArchived, isUnread, lastAction, poolKeyOf } from './wire'

type Rule = (post: DemoPost) => boolean
type Order = (a: DemoPost, b: DemoPost) => number

const STATES = ['yellow', 'blue', 'orange', 'red', 'green']

/** The part of a filter such as "/mine/byMe" that says how the member is involved. */
function involvementRule(demo: Demo, part: string | undefined, userID: number): Rule {
  const rules: Partial<Record<string, Rule>> = {
    byMe: (post) => post.createrID === userID,
    forMe: (post) => recipientIDsOf(demo, post).includes(userID),
    // Being reached through a group is not enough here: the member must be named in person.
    withMe: (post) => post.recipients.user.includes(userID),
    commented: (post) => commentsOn(demo, post).some(({ createrID }) => createrID === userID),
  }
  if (part) return rules[part] ?? badRequest('unknown filter')
  return (post) => post.createrID === userID || recipientIDsOf(demo, post).includes(userID)
}

function ownerRule(demo: Demo, query: Fields, viewerID: number): Rule {
  // "/mine/byMe" splits into an empty piece, "mine" and "byMe", hence the skipped first place.
  // With "/mine" the part is undefined, which asks for posts by the member or addressed to them.
  const [, area, part] = query.text('filter', '/mine').split('/')
  const isOut: Rule = ({ createTime }) => createTime <= now()
  // Built whatever the area is, so an unknown part is refused even where the area makes no use of
  // it.
  const involved = involvementRule(demo, part, viewerID)
  if (area === 'mine') return (post) => isOut(post) && involved(post) && !isArchived(demo, post, viewerID)
  if (area === 'myArchive') return (post) => involved(post) && isArchived(demo, post, viewerID)
  if (area === 'unpublished') return (post) => !isOut(post)
  return area === 'all' || area === 'otherUser' ? isOut : badRequest('unknown filter')
}

function personRule(query: Fields): Rule {
  // userID goes before otherUserID, and 0 stands for no restriction.
  const userID = query.number('userID', query.number('otherUserID', 0))
  const groupID = query.number('groupID', 0)
  return ({ createrID, recipients }) =>
    (!userID || createrID === userID) && (!groupID || recipients.group.includes(groupID))
}

/** "DD.MM.YYYY", or "@" and Unix seconds for handovers. */
function timeIn(query: Fields, name: string, kind: PostKind, daysLater = 0): number | undefined {
  if (!query.has(name)) return undefined
  const text = query.text(name)
  if (kind !== 'handover') return dayOfText(text, daysLater)
  return Number(/^@(\d+)$/.exec(text)?.[1] ?? badRequest(`${name} must be a time`)) + daysLater * 86_400
}

function fieldRule(kind: PostKind, query: Fields, viewerID: number): Rule {
  const zubID = query.number('zubID', 0)
  const categoryID = query.number('categoryID', 0)
  const from = timeIn(query, 'periodStart', kind) ?? 0
  // The end is moved on by a day and compared with <, so posts from the named day itself still
  // count. Without dates the range runs from 0 to Infinity.
  const until = timeIn(query, 'periodEnd', kind, 1) ?? Infinity
  return (post) =>
    (!zubID || post.zubID === zubID) &&
    (!query.has('state') || post.status.color === query.text('state')) &&
    (!categoryID || post.categoryID === categoryID) &&
    (!query.flag('unreadOnly') || isUnread(post, viewerID)) &&
    post.createTime >= from &&
    post.createTime < until
}

function orderOf(demo: Demo, sort: string, viewerID: number): Order {
  const latest: Order = (a, b) => lastAction(demo, b) - lastAction(demo, a)
  const comments = (post: DemoPost) => countComments(demo, poolKeyOf(post))
  const likes = (post: DemoPost) => Object.keys(post.likes).length
  // Where a comparison ends in || latest, a difference of 0 falls through to the last action, for
  // example between two posts with three likes each.
  const orders: Partial<Record<string, Order>> = {
    lastAction: latest,
    createTimeDesc: (a, b) => b.createTime - a.createTime,
    createTimeAsc: (a, b) => a.createTime - b.createTime,
    comments: (a, b) => comments(b) - comments(a) || latest(a, b),
    rating: (a, b) => likes(b) - likes(a) || latest(a, b),
    unreadFirst: (a, b) => Number(isUnread(b, viewerID)) - Number(isUnread(a, viewerID)) || latest(a, b),
    // Follows the places in STATES: yellow at 0 comes before red at 3. A colour missing from the
    // list would give -1 and come first.
    state: (a, b) => STATES.indexOf(a.status.color) - STATES.indexOf(b.status.color) || latest(a, b),
  }
  return orders[sort] ?? badRequest('unknown sort')
}

const visiblePosts = (demo: Demo, kind: PostKind, userID: number) =>
  postsOf(demo, kind).filter((post) => !isHidden(post) && mayRead(demo, post, userID))

/** The posts that a listing's filters ask for, in its order. */
export function listPosts(demo: Demo, kind: PostKind, userID: number, query: Fields): DemoPost[] {
  // Built once, before any post is looked at, so an unknown filter is refused even when the member
  // can see no posts.
  const rules = [ownerRule(demo, query, userID), personRule(query), fieldRule(kind, query, userID)]
  return visiblePosts(demo, kind, userID)
    .filter((post) => rules.every((rule) => rule(post)))
    .sort(orderOf(demo, query.text('sort', 'lastAction'), userID))
}

/** The posts that hold every word of the text. */
export function searchPosts(demo: Demo, kind: PostKind, userID: number, text: string): DemoPost[] {
  // Words also match inside longer ones, so "car" finds "card". Empty text gives one empty word,
  // which every post contains.
  const words = text.toLowerCase().split(/\s+/)
  return visiblePosts(demo, kind, userID)
    .filter((post) => {
      const content = `${post.title} ${post.tags} ${plainText(post.text)}`.toLowerCase()
      return words.every((word) => content.includes(word))
    })
    .sort(orderOf(demo, 'lastAction', userID))
}

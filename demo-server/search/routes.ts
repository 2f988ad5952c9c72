/*
 * Answers the search request across tasks, posts, articles and members. Each kind has a function
 * that runs its own search and maps what it finds to a `Hit`, so that the route can filter, rank
 * and page them together. A listing's search takes another path and leaves before any of that. The
 * type numbers in the request decide which of these searches may give results.
 */
import type { WireResult } from '@/home/search/searchResult'
import type { Api } from '../api'
import { toEntry as toAppointment } from '../calendar/wire'
import { dayOfText, now } from '../clock'
import { searchArticles } from '../handbook/listing'
import { currentOf } from '../handbook/store'
import { toArticle } from '../handbook/wire'
import { hotelOf, memberOf, zubIDsOf } from '../hotel/hotel'
import { pageOf } from '../paging'
import type { PostKind } from '@/posts/post/postKinds'
import { searchPosts } from '../posts/listing'
import { toEntry } from '../posts/wire'
import type { Demo } from '../state'
import { toDemoItem } from '../tasks/announce'
import { searchTasks } from '../tasks/listing'
import { searchListing } from '../tasks/listingRoutes'
import { locationName } from '../tasks/names'
import { stateOf } from '../tasks/states'
import { isToolItem, TASK_KINDS, type DemoTask } from '../tasks/task'

/**
 * The title serves ranking, while `zubID` and `createTime` serve the filter and the order, so a
 * hit of any kind must have all three.
 */
type Hit = WireResult & { title: string; zubID: number; createTime: number }

const ARTICLES = 4
const MEMBERS = 5
const CALENDAR_TYPE = 11
/**
 * One type number may cover several task kinds, as 9 does. These kinds go to `searchTasks` in a
 * single call.
 */
const KINDS_BY_TYPE = new Map([
  [9, TASK_KINDS],
  [10, ['REPAIR']],
  [CALENDAR_TYPE, ['CALENDAR']],
  [12, ['GUEST']],
  [14, ['TOOL1']],
])

const POST_TYPES = new Map<number, PostKind>([
  [1, 'handover'],
  [2, 'idea'],
  [3, 'news'],
])

/** The lists of posts show the same results, so these hold all that a listing's entries do. */
function postHits(demo: Demo, userID: number, kind: PostKind, q: string): Hit[] {
  // The listing's entry is spread first, so the fields named after it win, above all `type`, which
  // must be the post's kind here.
  return searchPosts(demo, kind, userID, q).map((post) => ({
    ...toEntry(demo, post, userID),
    ID: post.ID,
    zubID: post.zubID,
    title: post.title,
    text: post.text,
    createTime: post.createTime,
    type: kind,
  }))
}

function articleHits(demo: Demo, userID: number, q: string): Hit[] {
  return searchArticles(demo, userID, q).map((article) => {
    // Title, text and creation time come from the current version, not from the article itself, so
    // the period filter works on that version's time.
    const { title, text, createTime } = currentOf(article)
    return {
      ...toArticle(demo, article),
      ID: article.ID,
      zubID: article.zubID,
      title,
      text,
      createTime,
      type: 'article',
    }
  })
}

function taskHits(demo: Demo, userID: number, kinds: string[], q: string): Hit[] {
  // Past and future count alike: a deadline two days ago is as near as one in two days.
  const distance = ({ deadline }: DemoTask) => Math.abs(deadline - now())
  // A series is found once, by the occurrence that lies nearest.
  const farFirst = searchTasks(demo, userID, kinds, q).sort((a, b) => distance(b) - distance(a))
  // A Map keeps the last value set for a key. With occurrences 9, 5 and 2 days away in that order,
  // the one 2 days away remains, so sorting nearest first would keep the wrong one.
  return [...new Map(farFirst.map((task) => [task.taskID, task])).values()].map((task) => {
    const { taskID, dayID, zubID, title, text, createTime, deadline, repeat } = task
    return {
      taskID,
      dayID,
      zubID,
      title,
      text,
      createTime,
      deadline,
      repeat,
      type: isToolItem(task) ? task.type : (toDemoItem(demo, task).noticeType ?? task.type),
      info: { taskID, dayID },
      stateString: task.appointment ? undefined : stateOf(task, userID),
      location: locationName(demo, task),
    }
  })
}

/**
 * `words` must be in lower case already, since only the member's side is converted here.
 */
function memberHits(demo: Demo, userID: number, words: string[]): Hit[] {
  const zubIDs = zubIDsOf(memberOf(demo, userID))
  return [...hotelOf(demo).members.values()].flatMap((member) => {
    const { ID, name, position, department } = member.record
    const text = [position, department].filter(Boolean).join(', ')
    // The first of the member's zubs that the searcher shares. Without one it is undefined, and
    // the member is left out below.
    const zubID = zubIDsOf(member).find((own) => zubIDs.includes(own))
    // Each word may match in a different place, one in the name and another in the department.
    const isFound = words.every((word) => `${name} ${text}`.toLowerCase().includes(word))
    // Members have no creation time to offer. With 0 they come last among equal ranks and drop out
    // as soon as the period starts later than 0.
    return zubID && isFound ? { type: 'user', ID, zubID, title: name, text, createTime: 0 } : []
  })
}

export function searchRoutes(api: Api): void {
  const { demo } = api

  api.post('sphinxSearch.json', (call): object => {
    const { body, userID } = call
    // The calendar has to be tested before the general listing below, which would otherwise take
    // its requests too. Neither branch applies the period, ranking or paging further down.
    if (body.flag('listingObj') && body.number('type') === CALENDAR_TYPE) {
      const found = searchTasks(demo, userID, ['CALENDAR'], body.text('q'))
      return { success: true, results: found.map(toAppointment) }
    }
    if (body.flag('listingObj')) return searchListing(demo, call)

    const q = body.text('q', '').trim()
    const words = q.toLowerCase().split(/\s+/)
    // The default is the type being asked about, so a request without a type searches all of them,
    // while type 3 searches news only. An empty query asks for none, which also keeps the single
    // empty word in `words` from matching every member.
    const isAsked = (type: number) => q !== '' && body.number('type', type) === type
    const kinds = [...KINDS_BY_TYPE].flatMap(([type, ofType]) => (isAsked(type) ? ofType : []))
    const from = body.has('periodStart') ? dayOfText(body.text('periodStart')) : 0
    // The start of the period is included and its end excluded; a missing bound becomes 0 or
    // `Infinity`.
    const until = body.has('periodEnd') ? dayOfText(body.text('periodEnd'), 1) : Infinity
    const byRelevance = body.text('sort', 'relevance') === 'relevance'
    // Counts the query's words found in the title: "pool water" scores 2 for "Pool water checks"
    // and 1 for "Pool bar". For any other sort all ranks are 0, which leaves the newest first.
    const rank = ({ title }: Hit) =>
      byRelevance ? words.filter((word) => title.toLowerCase().includes(word)).length : 0

    const postKinds = [...POST_TYPES].flatMap(([type, kind]) => (isAsked(type) ? kind : []))

    // All kinds are joined before filtering and sorting, so they compete in one order. As with the
    // type, a missing `zubID` defaults to the hit's own and lets it pass.
    const hits = [
      ...taskHits(demo, userID, kinds, q),
      ...postKinds.flatMap((kind) => postHits(demo, userID, kind, q)),
      ...(isAsked(ARTICLES) ? articleHits(demo, userID, q) : []),
      ...(isAsked(MEMBERS) ? memberHits(demo, userID, words) : []),
    ]
      .filter(
        ({ zubID, createTime }) =>
          zubID === body.number('zubID', zubID) && createTime >= from && createTime < until,
      )
      .sort((a, b) => rank(b) - rank(a) || b.createTime - a.createTime)
    // Paging comes last, since a page cut earlier could miss better hits. What `pageOf` returns
    // besides the entries goes into the answer as it is.
    const { entries, ...paging } = pageOf(hits, body)
    return { success: true, results: entries, ...paging }
  })
}

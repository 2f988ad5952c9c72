/*
 * Serves the extra requests for ideas: categories, a state with its reason, and a report as CSV.
 * The category routes work on the store from ideaCategoriesOf(demo) and count ideas by categoryID,
 * so a category cannot be deleted while ideas that are not hidden still point to it. A new state
 * is written to the idea before the members concerned are notified. The export gets its posts from
 * listPosts or searchPosts and turns each into cells with the functions in columns.
 */
import type { Api } from '../api'
import { now } from '../clock'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { notify } from '../notifications/notify'
import { badRequest, refuse } from '../refusals'
import { plainText } from '../tasks/names'
import { concernedBy, recipientIDsOf, requestedPost } from './access'
import { ideaCategoriesOf } from './ideaCategories'
import { listPosts, searchPosts } from './listing'
import { isHidden, postsOf, type DemoPost } from './store'
import { poolKeyOf, toDemoItem } from './wire'
import { countComments } from '../comments/store'

const STATES = ['yellow', 'blue', 'orange', 'red', 'green'] as const

function categoryRoutes(api: Api): void {
  const { demo } = api
  const store = ideaCategoriesOf(demo)
  const ideasIn = (categoryID: number) =>
    postsOf(demo, 'idea').filter((idea) => !isHidden(idea) && idea.categoryID === categoryID).length

  api.get('ideas/categories.json', ({ userID }) => {
    const zubIDs = zubIDsOf(memberOf(demo, userID))
    return { categories: store.list.filter(({ zubID }) => zubIDs.includes(zubID)) }
  })

  api.get('ideas/getIdeaCountsOfCategories', () => ({
    ideaCounts: Object.fromEntries(store.list.map(({ ID }) => [ID, ideasIn(ID)])),
  }))

  api.post('ideas/saveCategories', ({ body, userID }) => {
    function requireRight(zubID: number): void {
      if (!hasRight(memberOf(demo, userID), zubID, 'ideaCategory', 'write')) refuse('no access')
    }
    // Checks the right in the zub where the category is stored, not in one that the request names.
    // badRequest ends the call for an unknown ID.
    function editable(ID: number) {
      const category = store.list.find((one) => one.ID === ID) ?? badRequest('unknown category')
      requireRight(category.zubID)
      return category
    }
    // Renames come before deletions, so a category that is in both lists is still there to be
    // renamed.
    for (const edited of body.records('editedCategories'))
      editable(edited.number('ID')).name = edited.text('newName')
    for (const deleted of body.records('deletedCategories')) {
      const ID = deleted.number('ID')
      editable(ID)
      if (ideasIn(ID)) badRequest('the category holds ideas')
      // The array is replaced, so other code must reach it through store.list and not hold on to
      // the old one.
      store.list = store.list.filter((one) => one.ID !== ID)
    }
    for (const added of body.records('newCategories')) {
      const zubID = added.number('zubID')
      requireRight(zubID)
      // lastID only grows here, so the ID of a deleted category is not given out again.
      store.list.push({ ID: ++store.lastID, zubID, name: added.text('name') })
    }
    return { success: true }
  })
}

/** Says what has become of ideas. */
export function ideaRoutes(api: Api): void {
  const { demo } = api
  categoryRoutes(api)

  api.post('ideas/submitNewStatus', (call) => {
    const { body, userID } = call
    const idea = requestedPost(demo, 'idea', body.number('ideaID'), call, 'state')
    const color = body.oneOf('newStatus', STATES)
    const reason = body.text('reason')
    // The check looks at what plainText leaves of the reason, while the status stores the reason
    // as it was sent.
    if (!plainText(reason)) badRequest('reason is missing')
    idea.status = { color, reason, userID, createTime: now() }
    notify(demo, concernedBy(demo, idea), toDemoItem(demo, idea), {
      actorID: userID,
      actionType: 'changeState',
      text: 'changed the state of this',
      quote: plainText(reason),
    })
    return { success: true }
  })

  const nameOf = (userID: number) => memberOf(demo, userID).record.name
  // Times are Unix seconds, but Date wants milliseconds. 1700000000 becomes "2023-11-14 22:13", in
  // UTC.
  const timeText = (time: number) => new Date(time * 1000).toISOString().slice(0, 16).replace('T', ' ')
  const columns: Record<string, (idea: DemoPost) => string | number> = {
    title: ({ title }) => title,
    text: ({ text }) => plainText(text),
    creator: ({ createrID }) => nameOf(createrID),
    createTime: ({ createTime }) => timeText(createTime),
    lastChangeTime: ({ updateHistory, createTime }) =>
      timeText(updateHistory.at(-1)?.createTime ?? createTime),
    currentStatus: ({ status }) => status.color,
    currentStatusText: ({ status }) => plainText(status.reason),
    currentStatusTime: ({ status }) => timeText(status.createTime),
    currentStatusUser: ({ status }) => nameOf(status.userID),
    // An idea whose category is not in the list, such as a draft saved with 0, gets an empty cell.
    category: ({ categoryID }) => ideaCategoriesOf(demo).list.find(({ ID }) => ID === categoryID)?.name ?? '',
    tags: ({ tags }) => tags,
    likeCount: ({ likes }) => Object.keys(likes).length,
    recipientsCount: (idea) => recipientIDsOf(demo, idea).length,
    recipientsReadCount: (idea) => recipientIDsOf(demo, idea).filter((ID) => idea.readTimes[ID]).length,
    recipientsReadPercent: (idea) => {
      const all = recipientIDsOf(demo, idea)
      // One reader among three recipients gives 33. No recipients give 0, as the division would
      // otherwise put NaN into the report.
      return all.length ? Math.round((100 * all.filter((ID) => idea.readTimes[ID]).length) / all.length) : 0
    },
    commentsCount: (idea) => countComments(demo, poolKeyOf(idea)),
  }

  api.post('ideas/export', ({ body, userID }) => {
    const fields = body.list('reportFields').map(String)
    if (!fields.length || !fields.every((field) => columns[field])) badRequest('unknown report field')
    // A search text takes over completely: the filters and the sort of a listing are then not read
    // from the body.
    const ideas = body.has('search')
      ? searchPosts(demo, 'idea', userID, body.text('search'))
      : listPosts(demo, 'idea', userID, body)
    // The first row holds the field names as requested. Below, each cell is quoted and its inner
    // quotes are doubled, so 5" pipe becomes "5"" pipe".
    const lines = [fields, ...ideas.map((idea) => fields.map((field) => String(columns[field]?.(idea))))]
    return {
      csv: lines
        .map((cells) => cells.map((cell) => `"${cell.replaceAll('"', '""')}"`).join(';'))
        .join('\r\n'),
    }
  })
}

/*
 * Lists, as a table, taps that send a request straight away, with the request each has to send. A
 * case spreads the opening of a screen from itemScreens and then adds its own taps and sends. The
 * muting cases are built from muted at the end: each entry becomes a case whose expected path is
 * its base plus /ignore, such as tasks2/ignore.
 */
import type { ActionCase } from './actionCase'
import { appointment, article, current, post, report, task } from './itemScreens'

interface PlainCase extends ActionCase {
  /**
   * May name just part of the request: the paused report states only the new status and no path.
   */
  sends: object
}

/**
 * The overrides come after the spread, so they win over the fields of current. Creator 8 differs
 * from user 7, who is the participant of the invitation below.
 */
const proposed = { ...current, ID: 4, version: 3, createrID: 8, approval: 'pending' }
const invitation = appointment({
  participants: [{ userID: 7, state: 'pending' }],
  actions: { elements: { 7: [{ action: 'accept' }, { action: 'deny' }] } },
})
const verdict = (approval: boolean) => ({
  path: 'article/approveArticle',
  body: { articleID: 60, approval },
})
/**
 * Agreeing and voting down share this path, so approval in the body is all that tells the two
 * cases apart.
 */
const vote = (approval: boolean) => ({ path: 'article.json/60/deletionApproval', body: { approval } })

/** By the type of item: how its screen opens for a member who hears of it, and where muting it is sent. */
const muted = {
  task: [task({ createrID: 7, rights: { ignore: 1 } }), 'tasks2'],
  appointment: [appointment({ createrID: 7 }), 'calendar2'],
  'news post': [post('news', 'news'), 'news'],
  article: [article({ roles: { 7: { userID: 7, roles: 'reader' } } }), 'article'],
} as const

/** What is sent at once, and would be hard to notice if it did the opposite. */
export const plainActions: Record<string, PlainCase> = {
  'a report that runs is paused': {
    ...report(),
    taps: ['Pause'],
    sends: { path: 'report/changeStatus', body: { reportSchedulerID: 12, status: 'paused' } },
  },
  'a paused report runs again': {
    ...report('paused'),
    taps: ['Resume'],
    sends: { body: { status: 'active' } },
  },
  'news is archived': { ...post('news', 'news'), taps: ['Archive'], sends: { path: 'news/archive/40' } },
  'archived news comes back': {
    ...post('news', 'news', 'news', '/news', { hasArchived: 1 }),
    taps: ['Unarchive'],
    sends: { path: 'news/unarchive/40' },
  },
  'a proposed version is approved': {
    ...article({ pendingVersion: proposed }),
    taps: ['Approve'],
    sends: verdict(true),
  },
  'a deletion is agreed to': {
    ...article({ trashUserID: 8 }),
    taps: ['Approve deletion'],
    sends: vote(true),
  },
  'a deletion is voted down': {
    ...article({ trashUserID: 8 }),
    taps: ['Decline deletion'],
    sends: vote(false),
  },
  'an invitation is accepted': {
    ...invitation,
    taps: ['acceptCalendarAction'],
    sends: { path: 'calendar2/doAction', body: { action: 'accept', userID: 7 } },
  },
  'an invitation is turned down': {
    ...invitation,
    taps: ['denyCalendarAction'],
    sends: { body: { action: 'deny', userID: 7 } },
  },
  ...Object.fromEntries(
    Object.entries(muted).map(([name, [opening, base]]) => [
      `${name}: no more notifications`,
      { ...opening, taps: ['Turn off notifications'], sends: { path: `${base}/ignore` } } satisfies PlainCase,
    ]),
  ),
}

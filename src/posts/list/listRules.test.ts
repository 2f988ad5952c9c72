/*
 * Runs the filter rules as a table of transitions. Each row goes from the previous filters to the
 * next ones, the rules answer with a patch, and the patched result is compared with what the row
 * expects. The rules are called directly, without a list or a screen.
 */
import { beforeEach, expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import type { PostKind } from '../post/postKinds'
import { adjustPostFilters } from './listRules'

// The rules ask for the template categories, of which nobody has to hear.
beforeEach(() => void fakeServer(() => new Promise(() => undefined)))

const mine = { filter: '/mine', sort: 'lastAction' }
/**
 * The state after a member was chosen, from which several rows start.
 */
const ofAnna = { ...mine, filter: '/otherUser', userID: '5' }

// The columns are title, kind, previous filters, next filters and expected result. The last names
// only the keys that matter to the row.
it.each<[string, PostKind, object, object, object]>([
  ['a member shows their posts', 'news', mine, { ...mine, userID: '5' }, ofAnna],
  [
    'a group leaves the member',
    'news',
    ofAnna,
    { ...mine, filter: '/otherUser', groupID: '7' },
    { groupID: '7' },
  ],
  ['without the member the default is back', 'news', ofAnna, { ...mine, filter: '/otherUser' }, {}],
  ['another owner leaves the member', 'news', ofAnna, { ...ofAnna, filter: '/all' }, { filter: '/all' }],
  [
    'ideas have a name of their own for it',
    'idea',
    mine,
    { ...mine, otherUserID: '5' },
    { filter: '/otherUser' },
  ],
  [
    'everybody has no unread first',
    'news',
    { ...mine, sort: 'unreadFirst' },
    { filter: '/all', sort: 'unreadFirst' },
    { filter: '/all', sort: 'createTimeDesc' },
  ],
  [
    'unless a link to news asks for it',
    'news',
    { filter: '/all', sort: 'unreadFirst' },
    { filter: '/all', sort: 'unreadFirst' },
    { filter: '/all', sort: 'unreadFirst' },
  ],
  [
    'and never for handovers',
    'handover',
    { filter: '/all', sort: 'unreadFirst' },
    { filter: '/all', sort: 'unreadFirst' },
    { filter: '/all', sort: 'createTimeDesc' },
  ],
  [
    'another zub has other categories',
    'idea',
    { ...mine, zubID: '1', categoryID: '3' },
    { ...mine, zubID: '2', categoryID: '3' },
    { zubID: '2' },
  ],
  [
    'without a zub there is no template category',
    'news',
    { ...mine, zubID: '1', templateCategoryID: '3' },
    { ...mine, templateCategoryID: '3' },
    {},
  ],
  [
    'which stays when its zub is chosen',
    'handover',
    { ...mine, templateCategoryID: '3' },
    { ...mine, zubID: '1', templateCategoryID: '3' },
    { zubID: '1', templateCategoryID: '3' },
  ],
  [
    'and goes with it',
    'handover',
    { ...mine, zubID: '1', templateCategoryID: '3' },
    { ...mine, zubID: '2', templateCategoryID: '3' },
    { zubID: '2' },
  ],
])('%s', (_rule, kind, previous, next, expected) => {
  // The patch is spread last, so its undefined values override what was chosen. For ideas going
  // from zub 1 to 2, categoryID "3" is overwritten with undefined.
  const adjusted = { ...next, ...adjustPostFilters(kind)({ ...next }, { ...previous }) }
  // An undefined value stands for a removed filter, so such keys are dropped before comparing.
  const set = Object.entries(adjusted).filter(([, value]) => value !== undefined)
  expect(Object.fromEntries(set)).toMatchObject(expected)
  // toMatchObject ignores surplus keys, so a category left behind would pass unnoticed. These
  // three keys must therefore be present exactly when the row expects them.
  for (const key of ['userID', 'categoryID', 'templateCategoryID']) {
    expect(key in Object.fromEntries(set), key).toBe(key in expected)
  }
})

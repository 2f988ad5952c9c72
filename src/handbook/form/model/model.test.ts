/*
 * Checks the way of an article from the server's record into the form and back into the body of a
 * save, and then what `validateArticle` finds missing. The helper `form` takes the first half of
 * that way: the answer goes through `toArticleDetail` and `applyArticle`, and the result is laid
 * over a new form. Zub 1 is set up anew before each test, with the member and the groups that the
 * stored IDs refer to.
 */
import { beforeEach, expect, it } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import { toArticleDetail, type ArticleAnswer } from '../../article/articleAnswer'
import type { WireArticle } from '../../article/articleRecord'
import { applyArticle } from './applyArticle'
import { newArticleForm, type ArticleForm } from './articleForm'
import { saveBodyOf } from './saveBody'
import { validateArticle } from './validate'

const group = { zubID: 1, userCount: 2, externalUserCount: 0, userStatesCount: {} }
/**
 * Apart from their names the groups differ only in `isPublic`; the first test expects group 6 to
 * be missing from what is saved.
 */
const groups = {
  5: { ID: 5, name: 'Team', isPublic: 1, ...group },
  6: { ID: 6, name: 'Gone', isPublic: 2, ...group },
}
const users = { 7: { ID: 7, name: 'Anna', homezubID: 1, isActivated: 1, isDummy: true } }

beforeEach(() => zubs.set({ 1: { ID: 1, name: 'City', products: [], users, groups } }))

/**
 * Numbers are partly given as text, as the record allows, and have to come out of the form as
 * numbers.
 */
const stored: WireArticle = {
  ID: '4',
  zubID: '1',
  lang: 'en',
  langGroup: '9',
  templateID: 3,
  versionDeletionDays: '30',
  curentVersion: { title: 'Pool', text: '<p>Closed</p>', tags: 'spa,safety' },
}

/**
 * The same record serves as the answer's article and as `wire`, as with a plain stored article
 * that has no template or draft as its source.
 */
function form(changes: Partial<WireArticle> = {}, answer: Partial<ArticleAnswer> = {}): ArticleForm {
  const article = { ...stored, ...changes }
  return { ...newArticleForm(1), ...applyArticle(toArticleDetail({ ...answer, article }), article) }
}

it('sends an article back as it was stored', () => {
  const settings: Partial<WireArticle> = {
    notify: ['creater', 'individualSelection'],
    recipients: ['7'],
    groupRecipients: ['5', '6'],
    rights: {
      read: { base: '2', user: ['7'], groups: ['5'] },
      edit: { base: '3', user: [], groups: ['5'] },
      includeExternals: { read: '1', edit: '0' },
    },
    reviewStartDate: '1800000000',
    reviewInterval: '90',
    reviewRate: 'Monthly',
    reviewRecipients: { users: ['7'], groups: [] },
    notifyCreatorForReview: '0',
  }
  // Bases "2" and "3" pass through the form as restricted (2) and additional (1) and come back as
  // 2 and 3. Member 7 and group 5 are both readers and recipients, yet each is listed once. There
  // is no `category`, since `applyArticle` sets none and null is left out.
  expect(saveBodyOf(form(settings))).toEqual({
    title: 'Pool',
    text: '<p>Closed</p>',
    tags: 'spa,safety',
    zubID: 1,
    lang: 'en',
    langGroup: 9,
    comments: null,
    versionDeletionDays: 30,
    notify: ['creater', 'individualSelection'],
    notifyChoice: null,
    recipients: [7],
    groupRecipients: [5],
    base: { read: 2, edit: 3 },
    userRights: { read: [7], edit: [] },
    groupRights: { read: [5], edit: [5] },
    includeExternalUsers: { read: true, edit: false },
    reviewStartDate: 1800000000,
    reviewInterval: 90,
    reviewRate: 'Monthly',
    notifyCreatorForReview: false,
    reviewRecipients: { users: [7], groups: [] },
  })
})

it('leaves the rights alone of which the member is told nothing', () => {
  // No rights, null and an empty list all have to leave `rightChoice` undefined.
  for (const rights of [undefined, null, []]) {
    expect(saveBodyOf(form({ rights }))).not.toHaveProperty('base')
  }
  // A new form does have a `rightChoice`, so it sends base 5 for both kinds, but no lists, because
  // inherited rights have none.
  expect(saveBodyOf(newArticleForm(1))).toMatchObject({
    base: { read: 5, edit: 5 },
    userRights: {},
    includeExternalUsers: { read: true, edit: true },
    notify: ['creater', 'editors'],
    reviewInterval: null,
  })
})

it.each<[string, ArticleAnswer['currentUserRights'], string]>([
  ['an editor', { edit: '1' }, 'Pool and spa'],
  ['an administrator', { administrate: 1 }, 'Pool and spa'],
  ['a reader', [], 'Pool'],
])('%s goes on with the right version', (_, currentUserRights, title) => {
  // The pending text consists of tags alone, so whoever may edit starts with an empty text.
  const pendingVersion = { approval: 'pending', title: 'Pool and spa', text: '<P class="x"></P><br />' }
  expect(form({ pendingVersion }, { currentUserRights })).toMatchObject({
    title,
    text: title === 'Pool' ? '<p>Closed</p>' : '',
  })
})

it('goes on with the version in force when the newer one proposes nothing', () => {
  // Here the right to edit is given, so only the approval of "approved" can keep this version out
  // of the form.
  const pendingVersion = { approval: 'approved', title: 'Pool and spa' }
  expect(form({ pendingVersion }, { currentUserRights: { edit: 1 } })).toMatchObject({ title: 'Pool' })
})

const whole = { title: 'Pool', text: '<p>Closed</p>' }
// Each row holds changes to a new form, changes to its surroundings and the fields in error. Their
// order counts, and it is that of the findings in `validateArticle`: category comes before
// comments. In the second row files make up for the blank text, but nothing makes up for the blank
// title.
it.each<[Partial<ArticleForm>, object, string[]]>([
  [{}, {}, ['title', 'text']],
  [{ title: ' ', text: ' ' }, { hasFiles: true }, ['title']],
  [whole, { needsComment: true, categoryInvalid: true }, ['category', 'comments']],
  [{ ...whole, notifyChoice: 2 }, {}, ['recipientList']],
  [{ ...whole, needReviews: true, individualUserSelection: true }, {}, ['reviewSetting', 'selectReviewer']],
  [{ ...whole, comments: 'New hours' }, { needsComment: true }, []],
])('%j (%j) lacks %j', (changes, surroundings, expected) => {
  const usual = { hasFiles: false, needsComment: false, categoryInvalid: false }
  const errors = validateArticle({ ...newArticleForm(1), ...changes }, { ...usual, ...surroundings })
  expect(Object.keys(errors)).toEqual(expected)
})

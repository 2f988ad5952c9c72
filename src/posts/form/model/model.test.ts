/*
 * Checks the way of a post through the form's model: `applyPost` reads a stored post into form
 * fields, `validatePost` names what is lacking, and `saveBodyOf` makes the request body. Proposed
 * times and the question about unusual reach are covered too. The cases share one zub and a fixed
 * clock, both set up anew before each test, and most of the expected times are counted from that
 * clock. Tables of cases overlay a few fields on a plain form or record, so each row shows only
 * what matters to it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import type { TemplateOptions } from '@/common/templates/templateRecord'
import { recordOf } from '@/lib/collections/recordOf'
import type { PostKind } from '../../post/postKinds'
import { toPost, type WirePost } from '../../post/postRecord'
import { unusualReach } from '../confirmRecipients'
import { applyPost } from './applyPost'
import { newPostForm, renewedTimes, type PostForm } from './postForm'
import { saveBodyOf } from './saveBody'
import { validatePost } from './validate'

/**
 * 5 January 2027, 10:30:20 local time. The 20 seconds make it visible that proposed ends are cut
 * to whole minutes.
 */
const NOW = new Date(2027, 0, 5, 10, 30, 20)
const now = NOW.getTime() / 1000
/**
 * Months count from 0, as in `Date`: `at(1, 2, 9)` is 2 February at 09:00.
 */
const at = (...[month, day, hours]: [number, number, number]) =>
  new Date(2027, month, day, hours).getTime() / 1000

const counts = { zubID: 1, userCount: 2, externalUserCount: 0, userStatesCount: {} }
const team = { ID: 5, name: 'Team', isPublic: 1, ...counts }
/**
 * Stands for a deleted group: it is in the zub's records, yet the cases below expect it to be
 * dropped both when sending and when reading.
 */
const gone = { ID: 6, name: 'Gone', isPublic: 2, ...counts }
const member = (ID: number) => ({ ID, name: `Member ${ID}`, homezubID: 1, isActivated: 1 })
/**
 * Five members, so that the 40 percent set below come to exactly two.
 */
const members = recordOf(['7', '8', '9', '10', '11'], (ID) => member(Number(ID)))

beforeEach(() => {
  // Only `Date` is faked; real timers keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: NOW })
  const handoverSettings = { allowRecipientMessage: '1', recipientpercentageforwarning: '40' }
  const ideaCategories = [{ ID: '3', name: 'Kitchen' }]
  zubs.set({
    1: {
      ID: 1,
      name: 'City',
      products: [],
      users: members,
      groups: { 5: team, 6: gone },
      handoverSettings,
      ideaCategories,
    },
  })
  // Members 7 and 8 are in the team. Adding 7 to it reaches nobody new, adding 9 makes three.
  zubs.setGroup2User({ 5: [7, 8] })
})
afterEach(() => vi.useRealTimers())

/**
 * A stored post as the server sends it, with numbers as strings; `toPost` converts it before
 * `applyPost` reads it.
 */
const wire = (fields: Partial<WirePost>): WirePost => ({
  ID: '4',
  zubID: '1',
  title: 'Pool',
  readPublic: '0',
  ...fields,
})
const group = (recipientID: number) => ({ recipientType: 'group', recipientID })

it('proposes tomorrow morning, and the next one to whoever goes on after that', () => {
  // Made on 5 January, so the form first proposes 6 January at 09:00. Both calls below change this
  // same object.
  const form: PostForm = { ...newPostForm(1), publishTime: 'datetime' }
  const publishedOn = (day: number, hours: number) => {
    vi.setSystemTime(at(0, day, hours) * 1000)
    return saveBodyOf('news', Object.assign(form, renewedTimes(form))).publishDate
  }
  // The calls have to run in this order. At 08:00 on the 6th the proposal still lies ahead and is
  // kept; at 10:00 it has passed and moves to 09:00 on the 7th.
  expect([publishedOn(6, 8), publishedOn(6, 10)]).toEqual([`@${at(0, 6, 9)}`, `@${at(0, 7, 9)}`])
})

// Sending depends on the kind: news drops single members, and an idea for everybody drops its
// recipients, while a handover keeps them. A newly chosen time, 60, wins over the stored 50, and a
// period of 1 day and 12 hours goes out as 1.5 days.
it.each<[string, PostKind, Partial<PostForm>, object]>([
  ['groups', 'news', { recipientList: [team, gone, member(7)] }, { recipients: [], groupRecipients: [5] }],
  ['everybody', 'idea', { public: 2, recipientList: [team] }, { recipients: [], groupRecipients: [] }],
  [
    'everybody, and still the recipients',
    'handover',
    { public: 2, recipientList: [team, member(7)], additionalReaders: [team] },
    { public: 2, recipients: [7], groupRecipients: [5], groupsAllowed: [5] },
  ],
  [
    'a planned publication',
    'news',
    { publishTime: 'datetime', createTime: 50, newCreateTime: 60 },
    { publishTime: 'datetime', publishDate: '@60' },
  ],
  [
    'a publication of which only is said that it comes later',
    'news',
    { publishTime: 'datetime' },
    { publishTime: 'datetime', publishDate: `@${at(0, 6, 9)}` },
  ],
  [
    'the end of news',
    'news',
    { deactivate: 'datetime', deactivateOn: at(1, 2, 9) },
    { deactivateDate: '02.02.2027 09:00' },
  ],
  [
    'the end of a handover',
    'handover',
    { deactivate: 'datetime', deactivateOn: 70 },
    { deactivateDate: '@70' },
  ],
  [
    'a period',
    'news',
    { deactivate: 'time', deactivateTime: { days: 1, hours: 12 } },
    { deactivateTime: 1.5 },
  ],
  [
    'tags',
    'idea',
    { tags: ['pool', '', 'summer'], categoryID: 3 },
    { tags: 'pool,summer', chosenCategoryName: 'Kitchen' },
  ],
])('sends %s', (_case, kind, changes, expected) => {
  // Compares only the fields that a row names, so a field too many would go unnoticed here; the
  // next test looks for those.
  expect(saveBodyOf(kind, { ...newPostForm(1), ...changes })).toMatchObject(expected)
})

it('sends no schedule for an idea, and no date for a post that keeps its publication', () => {
  expect(Object.keys(saveBodyOf('idea', newPostForm(1)))).not.toContain('publishTime')
  expect(
    saveBodyOf('news', { ...newPostForm(1), publishTime: 'publication', createTime: 50 }),
  ).not.toHaveProperty('publishDate')
})

const edit = { isNew: false }
/**
 * Differs from the draft below only in `isDraft`: a template is fitted to the zub and starts a new
 * publication, while a draft goes on with what it had stored.
 */
const template = { isNew: true, record: { isDraft: false, options: {} } }
const draft = { isNew: true, record: { isDraft: true, options: {} } }
const withOptions = (options: TemplateOptions) => ({ isNew: true, record: { isDraft: false, options } })
const hidden = { type: 'TEMPLATE', createTime: 60 }

// Some values are worked out on the way: "1.5" days are 36 hours, so 1 day and 12 hours. Two days
// from the fixed clock end on 7 January at 10:30:00, without the seconds. For the handover, 1 day
// and 540 minutes mean tomorrow at 09:00. A draft keeps a chosen time that has passed, so that the
// member has to choose anew.
it.each<[string, PostKind, Partial<WirePost>, Parameters<typeof applyPost>[1], object]>([
  ['for everybody', 'news', { recipients: [] }, edit, { public: 2 }],
  ['whose only group is deleted', 'news', { recipients: [group(6)] }, edit, { public: 0, recipientList: [] }],
  ['template without recipients', 'news', { ...hidden, recipients: [] }, template, { public: 0 }],
  [
    'with members',
    'idea',
    { recipients: { user: ['7'], groups: ['5'] }, categoryID: '3' },
    edit,
    { recipientList: [team, members[7]], categoryID: 3 },
  ],
  ['of a lost category', 'idea', { categoryID: '9' }, edit, { categoryID: null }],
  ['that is out', 'news', { createTime: 60 }, edit, { publishTime: 'publication', createTime: 60 }],
  [
    'that is planned',
    'news',
    { createTime: now + 600 },
    edit,
    { publishTime: 'datetime', createTime: now + 600 },
  ],
  ['template', 'news', { ...hidden, createTime: now + 600 }, template, { publishTime: 'now' }],
  [
    'draft of a planned one',
    'news',
    { ...hidden, createTime: now + 600 },
    draft,
    { publishTime: 'datetime', createTime: now + 600 },
  ],
  [
    'draft whose time has passed',
    'news',
    hidden,
    { isNew: true, record: { isDraft: true, options: { publishTime: 'datetime', newCreateTime: now - 60 } } },
    { publishTime: 'datetime', newCreateTime: now - 60 },
  ],
  [
    'with a period',
    'news',
    { deactivate: 'time', deactivateTime: '1.5' },
    edit,
    { deactivate: 'time', deactivateTime: { days: 1, hours: 12 } },
  ],
  [
    'draft with an end',
    'handover',
    { ...hidden, deactivate: 'datetime', deactivateOn: 90 },
    draft,
    { deactivate: 'datetime', deactivateOn: 90 },
  ],
  [
    'template that ends for want of activity',
    'news',
    hidden,
    withOptions({ deactivateType: 'activity', deactivateActivity: '4' }),
    { deactivate: 'activity', deactivateActivity: 4 },
  ],
  [
    'template that ends after two days',
    'news',
    hidden,
    withOptions({ deactivateType: 'datetime', deactivateTime: 2 }),
    { deactivate: 'datetime', deactivateOn: at(0, 7, 10) + 30 * 60 },
  ],
  [
    'template that ends tomorrow at nine',
    'handover',
    hidden,
    withOptions({ deactivateType: 'datetime', deactivateDays: 1, deactivateDayTime: 540 }),
    { deactivate: 'datetime', deactivateOn: at(0, 6, 9) },
  ],
])('reads a post %s', async (_case, kind, fields, circumstances, expected) => {
  expect(await applyPost(toPost(kind, wire(fields)), circumstances)).toMatchObject(expected)
})

/**
 * Passes validation for news as it is; the category is there for ideas, which lack something
 * without one.
 */
const whole: Partial<PostForm> = {
  title: 'Pool',
  text: '<p>Closed</p>',
  public: 1,
  recipientList: [team],
  categoryID: 3,
}

// A time newly chosen in the past is refused even if the stored one lies ahead, whereas a stored
// time that has passed is accepted in an edit. An end 60 seconds from now is refused when
// publication comes after 120.
it.each<[PostKind, Partial<PostForm>, { isNew?: boolean; hasFiles?: boolean }, string[]]>([
  ['news', {}, {}, []],
  [
    'news',
    { title: ' ', text: '', public: -1, recipientList: [] },
    {},
    ['recipientList', 'isPublic', 'title', 'text'],
  ],
  ['news', { text: '', recipientList: [], public: 2 }, { hasFiles: true }, []],
  ['handover', { text: '', recipientList: [], public: 2 }, { hasFiles: true }, ['recipientList', 'text']],
  ['idea', { categoryID: null }, {}, ['category']],
  ['news', { publishTime: 'datetime' }, {}, []],
  [
    'news',
    { publishTime: 'datetime', newCreateTime: now - 60, createTime: now + 60 },
    { isNew: false },
    ['publishTime'],
  ],
  ['news', { publishTime: 'datetime', createTime: now - 60 }, { isNew: false }, []],
  ['handover', { deactivate: 'datetime', deactivateOn: now - 60 }, {}, ['deactivateOn']],
  ['news', { deactivate: 'datetime', deactivateOn: now - 60 }, { isNew: false }, []],
  [
    'news',
    { publishTime: 'datetime', deactivate: 'datetime', newCreateTime: now + 120, deactivateOn: now + 60 },
    {},
    ['deactivateOn'],
  ],
])('%s with %j (%j) lacks %j', (kind, changes, { isNew = true, hasFiles = false }, expected) => {
  // The order of the spreads matters: a row's changes come last and win over the valid values.
  const form = { ...newPostForm(1), ...whole, ...changes }
  // The order of the names counts as well, since the keys are compared as a list.
  expect(Object.keys(validatePost(kind, form, { isNew, hasFiles }))).toEqual(expected)
})

it.each([
  [[team], 0],
  [[team, member(7)], 0],
  [[team, member(9)], 3],
])('asks before a handover reaches more than two of five members (%#)', (recipientList, count) => {
  // The limit is 40 percent of five, so 2. The first two lists reach two members and give 0, the
  // third reaches three and returns that number.
  expect(unusualReach({ zubID: 1, recipientList })).toBe(count)
})

/*
 * Checks the functions that change the settings and those that sum them up. The setters return
 * only the fields that change, so a test either compares that part alone or spreads it over full
 * settings to see the outcome. What matters most is that the lists of people stay in step:
 * recipients and editors can read, and reviewers can edit.
 */
import { expect, it } from 'vitest'
import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import { newSettings, type ArticleSettings } from './articleForm'
import {
  onlyUsersSelected,
  recipientText,
  setRecipientList,
  setReviewRecipients,
  setRightChoice,
  setRightList,
  toggleArticleReview,
  toggleFutureNotifications,
} from './settings'

const counts = { zubID: 1, userCount: 2, externalUserCount: 0, userStatesCount: {} }
/**
 * The group shares its ID with the first member below, so a list that went by ID alone would
 * confuse the two.
 */
const team = { ID: 5, name: 'Team', isPublic: 1, ...counts }
/** Members and groups may have the same ID. */
const [anna, ben, cleo] = [5, 6, 7].map((ID) => ({
  ID,
  name: `Member ${ID}`,
  homezubID: 1,
  isDummy: true,
})) as [Recipient, Recipient, Recipient]
const settings = (changes: Partial<ArticleSettings> = {}): ArticleSettings => ({
  ...newSettings(),
  ...changes,
})
/**
 * The common start: anna is told, reads and edits, ben reads and edits, and the team only reads.
 */
const listed = { recipientList: [anna], rightLists: { read: [anna, ben, team], edit: [anna, ben] } }

// Each change starts from `listed`. In the second row anna leaves the readers, so she also drops
// out of the editors and recipients. In the third, anna and ben stop editing but go on reading, as
// only additions are passed on to the readers. In the last, cleo becomes an editor first and
// through that a reader.
it.each<[string, (before: ArticleSettings) => Partial<ArticleSettings>, Partial<ArticleSettings>]>([
  [
    'who is told may read',
    (before) => setRecipientList(before, [anna, cleo]),
    { recipientList: [anna, cleo], rightLists: { read: [anna, ben, team, cleo], edit: [anna, ben] } },
  ],
  [
    'who may no longer read neither edits nor is told',
    (before) => setRightList(before, 'read', [ben, team]),
    { recipientList: [], rightLists: { read: [ben, team], edit: [ben] } },
  ],
  [
    'who edits may read, and may still after that',
    (before) => setRightList(before, 'edit', [cleo]),
    { rightLists: { read: [anna, ben, team, cleo], edit: [cleo] } },
  ],
  [
    'who reviews may edit and read',
    (before) => setReviewRecipients(before, [cleo]),
    {
      reviewRecipients: [cleo],
      rightLists: { read: [anna, ben, team, cleo], edit: [anna, ben, cleo] },
    },
  ],
])('%s', (_, change, expected) => {
  // The whole change is compared, so a setter that also returned an untouched field would fail.
  expect(change(settings(listed))).toEqual(expected)
})

it.each([
  [0, 0],
  [1, 2],
  [2, 2],
] as const)('once reading is limited, notification %i becomes %i', (before, after) => {
  const limited = settings({ notifyChoice: before })
  // The change has no `notifyChoice` when nobody is told, so it is laid over the settings before
  // the value is read.
  expect({ ...limited, ...setRightChoice(limited, 'read', 1) }.notifyChoice).toBe(after)
  expect(setRightChoice(limited, 'edit', 1)).not.toHaveProperty('notifyChoice')
})

it('switches all notifications and reviews at once', () => {
  // Something is on, so the toggle switches everything off and also empties the list, which held
  // anna.
  const none = { ...settings(listed), ...toggleFutureNotifications(settings({ notifyChoice: 1 })) }
  expect(none).toMatchObject({
    notifyCreator: false,
    notifyEditor: false,
    notifyChoice: 0,
    recipientList: [],
  })
  // Switching on again brings back creator and editors but says nothing of the recipients.
  expect(toggleFutureNotifications(none)).toEqual({
    notifyCreator: true,
    notifyEditor: true,
    notifyChoice: 0,
  })

  const reviewed = { ...settings(), ...toggleArticleReview(settings()) }
  expect(reviewed).toMatchObject({ needReviews: true, reviewRate: 'Monthly', individualUserSelection: true })
  // The start date is in seconds, so the clock's milliseconds are divided by 1000; five seconds
  // allow for the time the test takes.
  expect(Math.abs((reviewed.reviewStartDate ?? 0) - Date.now() / 1000)).toBeLessThan(5)
  expect(toggleArticleReview(reviewed)).toMatchObject({ needReviews: false, individualUserSelection: false })
})

// The number counts entries, not people: two members and the team make 3, although the team has
// two users. The index in the test's name keeps rows with the same text apart.
it.each<[string, Partial<ArticleSettings>]>([
  ['Everybody', { notifyChoice: 1 }],
  ['Noone', {}],
  ['Creator, editors and (3)', { notifyChoice: 2, recipientList: [anna, ben, team] }],
  ['Editors and (2)', { notifyChoice: 2, notifyCreator: false, recipientList: [anna, ben] }],
  ['(1)', { notifyChoice: 2, notifyCreator: false, notifyEditor: false, recipientList: [anna] }],
  ['Creator and editors', { notifyChoice: 2 }],
  ['Noone', { notifyChoice: 2, notifyCreator: false, notifyEditor: false }],
])('sums up who is told: %s (%#)', (text, changes) => {
  expect(recipientText(settings(changes))).toBe(text)
})

// Only the third row has a right of its own, at least one person and no group. In the first the
// right is inherited, so anna's entry does not count.
it.each([
  [0, [anna], false],
  [1, [], false],
  [1, [anna], true],
  [2, [anna, team], false],
] as const)('knows a right that only single members hold (%#)', (read, people, expected) => {
  const rightChoice = { read, edit: 0, includeExternals: { read: true, edit: true } } as const
  const rightLists = { read: [...people], edit: [] }
  expect(onlyUsersSelected(settings({ rightChoice, rightLists }))).toBe(expected)
})

/*
 * Checks which ID and words each quest ends up with when an edited checklist meets the one stored
 * by now. `before` is the state the edit began with and `mine` the edit, while the table varies
 * what is stored. The last test passes no `before`, so that quests are matched by their former IDs
 * instead.
 */
import { expect, test } from 'vitest'
import { readChecklist, type WireQuest } from '../wire'
import { succeed } from './succeed'

const before = { ID: 1, quests: [1, 2, 3].map((ID) => ({ ID, quest: `Q${ID}` })) }

/** What the member has made of it: the second is in other words, and there is a new one. */
const mine: WireQuest[] = [
  { ID: 1, quest: 'Q1' },
  { ID: 2, quest: 'mine' },
  { ID: 3, quest: 'Q3' },
  { quest: 'new' },
]

// Expected pairs stand in output order: the edited quests, then what is left of the stored ones.
// In the second case the member left Q1 alone, so "theirs" wins; Q2 keeps "mine" under ID 12; Q3
// has no successor and drops out.
test.each<[string, now: WireQuest[], expected: [number | undefined, string][]]>([
  [
    'nobody else has changed it',
    before.quests,
    [
      [1, 'Q1'],
      [2, 'mine'],
      [3, 'Q3'],
      [undefined, 'new'],
    ],
  ],
  [
    'a colleague has reworded, removed and added quests',
    [
      { ID: 11, formerQuestID: 1, quest: 'theirs' },
      { ID: 12, formerQuestID: 2, quest: 'theirs' },
      { ID: 14, quest: 'Q4' },
    ],
    [
      [11, 'theirs'],
      [12, 'mine'],
      [undefined, 'new'],
      [14, 'Q4'],
    ],
  ],
  [
    'colleagues have saved it twice',
    [
      { ID: 21, formerQuestID: 11, quest: 'Q1' },
      { ID: 22, formerQuestID: 12, quest: 'Q2', response: 'required' },
      { ID: 23, formerQuestID: 13, quest: 'Q3' },
      { ID: 24, quest: 'Q4' },
    ],
    [
      [21, 'Q1'],
      [22, 'mine'],
      [23, 'Q3'],
      [undefined, 'new'],
      [24, 'Q4'],
    ],
  ],
  [
    'it was saved before, without an answer',
    [
      { ID: 11, formerQuestID: 1, quest: 'Q1' },
      { ID: 12, formerQuestID: 2, quest: 'mine' },
      { ID: 13, formerQuestID: 3, quest: 'Q3' },
      { ID: 14, quest: 'new' },
    ],
    [
      [11, 'Q1'],
      [12, 'mine'],
      [13, 'Q3'],
      [14, 'new'],
    ],
  ],
])('an edited checklist succeeds the present one when %s', (_, quests, expected) => {
  const edited = readChecklist({ quests: mine }).quests
  const result = succeed(edited, { ID: 2, quests }, before)
  expect(result.map(({ ID, quest }) => [ID, quest])).toEqual(expected)
})

test('a quest that the member has removed stays away, however often colleagues save', () => {
  // Former IDs 11 to 13 are unknown to `before`, so Q2 and Q3 have to be matched by content.
  // Unmatched, 22 and 23 would count as a colleague's additions and be appended.
  const quests = [1, 2, 3].map((ID) => ({ ID: ID + 20, formerQuestID: ID + 10, quest: `Q${ID}` }))
  const [first] = readChecklist(before).quests
  expect(succeed(first ? [first] : [], { ID: 3, quests }, before)).toMatchObject([{ ID: 21, quest: 'Q1' }])
})

test('two first checklists are one', () => {
  const mine = readChecklist({ quests: [{ quest: 'mine' }, { quest: 'Q1' }] }).quests
  // An empty `before` still counts as given, so the unmatched Q2 and Q3 are appended. "Q1" has no
  // ID and takes 1 by its content.
  const result = succeed(mine, before, { quests: [] })
  expect(result.map(({ ID, quest }) => [ID, quest])).toEqual([
    [undefined, 'mine'],
    [1, 'Q1'],
    [2, 'Q2'],
    [3, 'Q3'],
  ])
})

test('the copy in the draft of an edit succeeds the checklist of its item, as it stands', () => {
  const copy = readChecklist({
    quests: [
      { ID: 21, formerQuestID: 1, quest: 'draft' },
      { ID: 22, quest: 'new' },
    ],
  })
  // Without `before`, former ID 1 leads to quest 1, the unmatched 22 loses its ID, and the
  // leftover Q2 and Q3 are not appended.
  const result = succeed(copy.quests, before)
  expect(result.map(({ ID, quest }) => [ID, quest])).toEqual([
    [1, 'draft'],
    [undefined, 'new'],
  ])
})

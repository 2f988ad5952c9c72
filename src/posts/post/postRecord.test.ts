/*
 * Checks that the differing wire forms of a post become one steady record, and that a detail
 * answer yields the post with its rights or throws. The table feeds `toPost` directly; the last
 * test goes through `toPostDetail`.
 */
import { expect, test } from 'vitest'
import { toPost, type WirePost } from './postRecord'
import { toPostDetail } from './postsApi'

// An empty recipient list means everybody, while a missing one stays undefined. Empty arrays for
// poll and checklist mean none, and the unknown "never" becomes ''. Of the two likers, the group
// with ID 4 is not counted as a member.
test.each<[WirePost, object]>([
  [
    { ID: '7', zubID: '1', new: '0', hasArchived: '1', tags: 'team,party', readPublic: '2', recipients: [] },
    {
      ID: 7,
      new: false,
      hasArchived: true,
      tags: ['team', 'party'],
      readPublic: 2,
      recipients: { all: true },
    },
  ],
  [
    {
      ID: 7,
      zubID: 1,
      title: null,
      tags: '',
      poll: [],
      checklist: [],
      status: { reason: null },
      deactivate: 'never',
    },
    {
      title: '',
      tags: [],
      poll: undefined,
      checklist: undefined,
      deactivate: '',
      recipients: undefined,
      likers: [],
    },
  ],
  [
    {
      ID: 7,
      zubID: 1,
      recipients: { user: ['3'], groups: null },
      likedRecipients: {
        a: { objID: '3', objType: 'projectUser', roles: ['liker'] },
        b: { objID: '4', objType: 'group', roles: ['liker'] },
        c: { recipientID: 5, recipientType: 'projectUser', roles: 'reader' },
      },
      ignoreEntities: { 12: 'IGNORER' },
      commentPool: { ID: 1, threads: [{ ID: 1, type: 'STANDARD', commentCount: '2' }] },
    },
    {
      recipients: { user: [3], group: [], all: false },
      likers: [3],
      ignoreEntities: { 12: 'IGNORER' },
      commentCount: 2,
    },
  ],
])('reads %j', (wire, expected) => {
  // Compares just the fields that a row names, so each row can stay small.
  expect(toPost('news', wire)).toMatchObject(expected)
})

test('an answer without the post is a failure, and a right that is not mentioned is none', () => {
  expect(() => toPostDetail('idea', { success: true })).toThrow()
  expect(() => toPostDetail('idea', { success: false, idea: { ID: 1, zubID: 1 } })).toThrow()
  const { rights } = toPostDetail('handover', {
    handover: { ID: 1, zubID: 1 },
    currentUserRights: { comment: '0' },
  })
  // The wire value "0" has to become false, not a truthy string.
  expect(rights).toEqual({ comment: false })
})

/*
 * Checks how the summary reads, that a refused request leaves the pool alone, and how the types of
 * a zub are cached. `fakeServer` answers the requests and records them in `seen`.
 */
import { expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { toReactionPool } from './reactionRecord'
import { reactions } from './reactionsApi'
import { summaryText } from './reactionSummary'

// The counts are strings here, so "1" and "3" add up to 4 only because `toReactionPool` makes
// numbers of them.
it.each([
  [{ 3: '1' }, 3, true, 'You'],
  [{ 3: '2' }, null, true, '2'],
  [{ 3: '1', 4: '3' }, 3, true, 'You and 3 others'],
  [{ 3: '1', 4: '3' }, 3, false, '4'],
])(
  '%j with the own type %s (as text: %s) reads "%s"',
  (reactionPoolSummary, reactionTypeID, asText, expected) => {
    expect(summaryText(toReactionPool({ reactionPoolSummary, reactionTypeID }), asText)).toBe(expected)
  },
)

it('takes back the own reaction, and keeps it when the server refuses', async () => {
  const seen = fakeServer(() => ({ success: false }))
  const subjectReactionPool = toReactionPool({ reactionPoolSummary: { 3: 1 }, reactionTypeID: '3' })
  const api = reactions.getApi(
    'moments/reactions',
    { subjectID: 8 },
    { reactionTypes: [], subjectReactionPool },
  )
  // The number 3 must match the "3" in the pool, or the toggle would send `react` instead.
  await expect(api.toggleReaction(3)).rejects.toThrow()
  expect(seen).toMatchObject([{ path: 'moments/reactions/unreact', body: { subjectID: 8 } }])
  expect(api.pool.reactionTypeID).toBe('3')
})

it("loads a zub's types once, and again after a failure", async () => {
  const answers = [{ success: false }, { success: true, data: [{ id: 1, name: 'Like' }] }]
  // There are two answers for three calls: the first fails, the second is kept, and the third call
  // has to do without a request.
  const seen = fakeServer(() => answers.shift())
  expect(await reactions.getReactionTypesForMoments(5)).toEqual([])
  await reactions.getReactionTypesForMoments(5)
  expect(await reactions.getReactionTypesForMoments(5)).toEqual([{ id: '1', name: 'Like' }])
  expect(seen).toHaveLength(2)
})

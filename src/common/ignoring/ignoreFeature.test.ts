/*
 * Checks how the ignorers are read from differently shaped role entries, and how a change reaches
 * the server and then the state.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { ignoreFeature, type RoleEntries } from './ignoreFeature'

// `void` matters: Vitest runs a function returned by this hook as clean-up, and the spy is a
// function.
beforeEach(() => void vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: 12 }))

// In the last case the key says 12, but the `userID` of 13 inside the entry counts.
test.each<[RoleEntries, number[], boolean]>([
  [{ 12: 'IGNORER', 13: ['READER'] }, [12], true],
  [[{ objID: '12', recipientRoles: 'recipient,ignorer' }], [12], true],
  [{ 12: { userID: 13, roles: 'ignorer' } }, [13], false],
])('the ignorers of %j', (entries, ignorers, isIgnorer) => {
  expect(ignoreFeature.init(entries)).toMatchObject({ ignorers, isIgnorer })
})

test('two quick taps send one request, and a refusal changes nothing and blocks nothing', async () => {
  let success = false
  const requests = fakeServer(() => ({ success }))
  const state = ignoreFeature.init()
  await expect(ignoreFeature.ignore(state, 'idea', { ID: 3 })).rejects.toThrow()
  expect(state.isIgnorer).toBe(false)

  success = true
  // Both calls start before an answer is there. The second finds the first under way and sends
  // nothing, so a single `tasks2/ignore` is recorded.
  await Promise.all([1, 2].map(() => ignoreFeature.ignore(state, 'todo', { taskID: 4, dayID: 0 })))
  expect(state).toMatchObject({ ignorers: [12], isIgnorer: true })
  expect(requests).toMatchObject([
    { path: 'ideas/ignore', body: { id: 3 } },
    { path: 'tasks2/ignore', body: { taskID: 4, dayID: 0 } },
  ])
})

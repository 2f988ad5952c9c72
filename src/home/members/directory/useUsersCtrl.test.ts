/*
 * Drives the directory's controller through the real router and a fake server, and reads the
 * request bodies to see what was asked. Filters live in the address, so each test starts again at
 * `/user`.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { useUsersCtrl } from './useUsersCtrl'

// Matches every path, so that the router can resolve whatever the controller writes.
router.addRoute({ path: '/:any(.*)', component: {} })
beforeEach(() => router.push('/user'))

function open() {
  const ctrl = effectScope().run(useUsersCtrl)
  if (!ctrl) throw new Error('The scope has ended')
  return ctrl
}

it('drops the answer to an earlier filter, and pages on past a search that is too short', async () => {
  const answers: ((answer: object) => void)[] = []
  const requests = fakeServer(() => new Promise((resolve) => answers.push(resolve)))
  const ctrl = open()
  // Changes the query while the first request is still open, so two are waiting. The first is then
  // answered as well, and its member must not appear.
  await ctrl.setFilters({ zubID: 2 })
  await vi.waitFor(() => expect(answers).toHaveLength(2))

  answers[0]?.({ userListing: [{ ID: 1, name: 'Ada Quist', surName: 'Quist' }] })
  answers[1]?.({ userListing: [{ ID: 2, name: 'Marek Novak', surName: 'Novak' }] })
  const names = () => ctrl.sections.flatMap(({ items }) => items.map(({ name }) => name))
  await vi.waitFor(() => expect(names()).toEqual(['Marek Novak']))

  // Two letters are below the shortest search, so `search` leaves the address alone, and the next
  // page still belongs to the query without a search.
  ctrl.searchText = 'no'
  ctrl.search()
  void ctrl.loadMore()
  await vi.waitFor(() => expect(requests).toHaveLength(3))
  expect(requests[2]?.body).toMatchObject({ zubID: 2, searchUser: null, pageNumber: 2 })
})

it('searches once the member pauses, and leaves what they type on', async () => {
  const requests = fakeServer(() => ({ userListing: [] }))
  const ctrl = open()
  ctrl.typeSearch('no')
  // Comes within the pause and replaces the first text. The query gets "nov" trimmed, while the
  // field keeps its space.
  ctrl.typeSearch('nov ')
  await vi.waitFor(() => expect(requests.at(-1)?.body).toMatchObject({ searchUser: 'nov' }))
  expect(ctrl).toMatchObject({ searchText: 'nov ', isOutdated: false })
  ctrl.typeSearch('no')
  expect(ctrl).toMatchObject({ isSearchTooShort: true, isOutdated: true })
  // A group filter removes the search from the address, and the reload that follows empties the
  // field.
  await ctrl.setFilters({ groupID: 3 })
  await vi.waitFor(() => expect(ctrl.searchText).toBe(''))
  expect(requests.map(({ body }) => body)).not.toContainEqual(expect.objectContaining({ searchUser: 'no' }))
})

it('ends at a page that brings nobody new', async () => {
  // Every page has the same member. After the first, 1 is more than 0 and there may be more; after
  // the second, 1 is not more than 1.
  fakeServer(() => ({ userListing: [{ ID: 1, name: 'Ada Quist' }] }))
  const ctrl = open()
  await vi.waitFor(() => expect(ctrl.hasMore).toBe(true))
  await ctrl.loadMore()
  expect(ctrl.hasMore).toBe(false)
})

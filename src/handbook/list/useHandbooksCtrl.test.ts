/*
 * Runs the real handbook controller against a fake server that answers only for category 20 and
 * refuses all else. The tests follow how a refusal leads to a handbook that is open, and how the
 * notice about an absent article appears once.
 */
import { mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { freshApp } from '@/core/session/testing/freshApp'
import { isRecord } from '@/lib/wire'
// Compiled here, so that it does not count against the first test's time.
import './useHandbooksCtrl'

const handbook = (ID: number, name: string, rootID: number) => ({
  ID,
  name,
  products: ['handbook'],
  handbookRoot: { ID: rootID },
})
/**
 * Seeblick's root is 50 and Altstadt's is 20, so a request for category 20 is one for Altstadt's
 * handbook.
 */
const [seeblick, altstadt] = [handbook(5, 'Seeblick', 50), handbook(2, 'Altstadt', 20)]

/** Anna may read the handbook of the old town, and not that of the hotel she works in. */
async function openListing(address: string, refuse: (body: object) => unknown, more = {}) {
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 2: altstadt, 5: seeblick } },
    'handbook.json': ({ body }: { body: unknown }) =>
      isRecord(body) && Number(body.categoryID) === 20
        ? { success: true, results: [{ ID: 21, name: 'Kitchen' }], current: { ID: 20 }, ...more }
        : refuse({ success: false, zubsWithHandbook: [altstadt] }),
  })
  await app.logIn()
  const { dialogs } = await import('@/platform/dialogs')
  // Stubbed before the controller is mounted, so that even a notice from the first answer is
  // counted and no dialog waits for a click.
  const alert = vi.spyOn(dialogs, 'alert').mockResolvedValue()
  await app.router.push(address)
  const { useHandbooksCtrl } = await import('./useHandbooksCtrl')
  // The controller needs a component's setup to run in; what it renders does not matter.
  const screen = mount(defineComponent({ setup: () => ({ ctrl: useHandbooksCtrl() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  return { ...app, alert, list: screen.vm.ctrl.list }
}

test.each([
  ['/handbooks', 'with an error', (body: object) => Response.json(body, { status: 403 })],
  ['/handbooks', 'in words', (body: object) => body],
  ['/handbooks', 'by an ID alone', (body: object) => ({ ...body, zubsWithHandbook: [{ ID: '2' }] })],
  ['/handbooks?categoryID=51', 'with an error', (body: object) => Response.json(body, { status: 403 })],
])('a handbook that is refused at %s %s gives way to one that is open', async (address, _, refuse) => {
  const { list, requestsTo } = await openListing(address, refuse)
  await vi.waitFor(() => expect(list.items).toMatchObject([{ name: 'Kitchen' }]))
  expect(list.failed).toBeNull()
  // The array must match in length, so exactly two requests are allowed. The first is refused and
  // names Altstadt; the controller then makes 20 its start, drops a refused `categoryID=51` if
  // there was one, and asks again.
  expect(requestsTo('handbook.json').map(({ body }) => body)).toMatchObject([
    {},
    { categoryID: 20, sortFirst: 'categoriesFirst' },
  ])
})

test('a listing that lacks the article it was asked for says so, once', async () => {
  const info = 'article_not_found'
  const { list, alert } = await openListing('/handbooks?categoryID=20', (body) => body, { info })
  await vi.waitFor(() => expect(list.items).toHaveLength(1))
  // The second answer carries the same `info`, so the watcher on it does not fire again.
  await list.refresh()
  expect(alert).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ title: 'Information', message: 'This article does not exist or was deleted.' }),
  )
})

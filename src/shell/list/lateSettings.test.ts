/*
 * Opens a list before any settings have come, then has a refresh bring a default saved filter and
 * looks at the address. The default applies only if the address has no filter by then.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { PageAnswer } from './paging/pages'

const settings = { tasks: [{ ID: 1, default: 1, settings: { filters: { state: 'open' } } }] }
const settled = () => new Promise((resolve) => setTimeout(resolve, 10))

test.each([
  ['brings its default filter', undefined, '/list?state=open'],
  ['leaves alone what has been filtered by then', 'done', '/list?state=done'],
])('an open list whose settings come late %s', async (_case, state, expected) => {
  // Modules keep state between cases, so each case gets new ones. The imports have to follow this
  // call, or they would hand out the old ones.
  vi.resetModules()
  // Of each plugin that registers again.
  vi.spyOn(console, 'warn').mockReturnValue()
  const { fakeServer } = await import('@/core/http/fakeServer')
  const { router } = await import('@/core/navigation/router')
  const { userSettings } = await import('@/core/settings/userSettings')
  const { useList } = await import('./useList')
  router.addRoute({ path: '/:any(.*)', component: {} })
  fakeServer(() => ({ success: true, entries: [] }))
  await router.push('/list')
  const scope = effectScope()
  const list = scope.run(() =>
    useList<object, PageAnswer & { entries?: object[] }>({
      path: '/list',
      url: 'list.json',
      entries: ({ entries }) => entries,
      savedFilters: { module: 'tasks' },
    }),
  )
  // The first load ends before the filter changes, and only after that does the server's answer
  // carry settings.
  await settled()
  await list?.setFilters({ state })

  fakeServer(() => ({ success: true, entries: [], settings }))
  await userSettings.refresh()
  await settled()
  expect(router.currentRoute.value.fullPath).toBe(expected)
  scope.stop()
})

/*
 * Runs the zub look-ups on an app that has logged in against canned `zub.json` answers. Each test
 * passes its own zubs to `withZubs` and then questions the `zubs` object it gets back.
 */
import { beforeEach, expect, it } from 'vitest'
import { freshApp } from '@/core/session/testing/freshApp'

// Answers stored by one test would otherwise still be there for the next.
beforeEach(() => localStorage.clear())

async function withZubs(...list: object[]) {
  const app = await freshApp({ 'zub.json': { success: true, zubs: list } })
  await app.logIn()
  return app.zubs
}

it('merges task tools with the current zub first and the highest zub winning', async () => {
  const additionalFields = [{ name: 'room', label: 'Room' }]
  const zubs = await withZubs(
    {
      ID: 2,
      tmTools: [
        { key: 'lost', v2_tasks_type: 'TOOL2' },
        { name: 'No key' },
        { key: 'complaints', name: 'A', additionalFields },
      ],
    },
    { ID: 5, tmTools: [{ key: 'complaints', name: 'B', v2_tasks_type: 'TOOL1' }] },
  )
  // The tool without a key is dropped, and "complaints" leads although zub 2 lists "lost" before
  // it.
  expect(Object.keys(zubs.getTmTools())).toEqual(['complaints', 'lost'])
  expect(zubs.getTmToolByKey('complaints')).toMatchObject({ name: 'B', fieldLabels: { room: 'Room' } })
  expect(zubs.getTmToolByKey('complaints', 2)?.name).toBe('A')
  // Zub 9 is unknown, and "constructor" is a name that plain objects inherit, so neither may yield
  // a tool.
  expect([zubs.getTmToolByKey('complaints', 9), zubs.getTmToolByKey('constructor')]).toEqual([
    undefined,
    undefined,
  ])
  expect(Object.keys(zubs.getTmToolPerZub('lost'))).toEqual(['2'])
  expect(zubs.getTmToolV2TasksType()).toEqual(['TOOL2', 'TOOL1'])
})

it('finds an idea category at any depth, also once the zubs are read anew, and the zub of a network-wide ID', async () => {
  const zubs = await withZubs({ ID: 5 })
  expect(zubs.getAllIdeaCategories()).toBeUndefined()
  zubs.setIdeaCategories(5, [
    { ID: 1, name: 'a', children: [{ ID: 2, name: 'b', children: [{ ID: '3', name: 'c' }] }] },
  ])
  // The new record brings no categories, so those attached above must be carried over from the old
  // one.
  zubs.set({ 5: { ID: 5, name: '', products: [], users: {}, groups: {} } })
  expect(zubs.getIdeaCategory(5, 3)?.name).toBe('c')
  // Each zub spans 2^32 IDs starting at 1: 4294967296 is the last of zub 1, 4294967297 the first
  // of zub 2.
  expect([1, 4_294_967_296, 4_294_967_297].map(zubs.switchToZubId)).toEqual([1, 1, 2])
})

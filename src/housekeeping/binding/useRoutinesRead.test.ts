/*
 * Checks when loading a routine's work marks its notifications as read, for the list and for the
 * day overview. openScreen starts an app with one zub and one routine, ID 3, and records the
 * itemRead events on the root bus. The test then goes through a first load, an asked reload, a
 * background reload and the opening of a notification; only the background one must mark nothing.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { Cancellable } from '@/lib/eventBus'
import { freshApp } from '@/core/session/testing/freshApp'
import '../list/useWorkListCtrl'
import '../overview/day/useWorkDay'

/**
 * All work answers are empty, so a mark can come only from the load itself, not from an item in
 * it.
 */
async function openScreen(path: string) {
  localStorage.clear()
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 5: { ID: 5, name: 'B', products: ['housekeeping'] } } },
    'user/rightInfo.json': { success: true, rights: { 5: { housekeeping: { read: 1 } } } },
    'housekeeping/getSetupState.json': {
      success: true,
      oneTimeSetupSteps: [],
      dailySetupSteps: [{ group: 'rooms', steps: [], involvedRoutines: [3] }],
      routines: [{ ID: 3, name: '', type: 'housekeeping', group: 'rooms', enabled: 1 }],
      defaultColors: {},
    },
    'housekeeping/allocatedWork/getByUser': { success: true, workList: [] },
    'housekeeping/workSections.json': { workSections: [] },
    'housekeeping/works.json': { workList: [] },
    'work-units': { workUnits: [] },
    'housekeeping/workStatusChange.json': { success: true, workStatusChanges: [] },
    'workTime/workTimeAll.json': { result: {} },
  })
  await app.logIn()
  await app.router.push(path)
  const { rootBus } = await import('@/lib/rootBus')
  const onRead = vi.fn()
  // Subscribing gives back the function that unsubscribes, which runs when the test ends.
  onTestFinished(rootBus.on('itemRead', onRead))
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  return { ...app, scope, onRead, rootBus }
}

it.each([
  ['list', '/housekeeping', 'housekeeping/allocatedWork/getByUser'],
  ['day overview', '/housekeeping/overview', 'housekeeping/works.json'],
])(
  'marks the notifications of its routines read with each asked load of an empty %s',
  async (name, path, listing) => {
    const { scope, onRead, rootBus, requestsTo } = await openScreen(path)
    const { useWorkListCtrl } = await import('../list/useWorkListCtrl')
    const { useHousekeepingScreen } = await import('./useHousekeepingScreen')
    const { useWorkDay } = await import('../overview/day/useWorkDay')
    // Both branches yield the function for an asked reload, so the steps below serve either
    // screen.
    const reload = scope.run(() =>
      name === 'list'
        ? useWorkListCtrl('housekeeping').reload
        : useWorkDay(useHousekeepingScreen('housekeeping')).refresh,
    )
    await vi.waitFor(() => expect(onRead).toHaveBeenCalledWith({ itemType: 'qvRoutine', itemID: 3 }))
    // Without clearing, the call from the first load would already satisfy the next wait.
    onRead.mockClear()
    await reload?.()
    await vi.waitFor(() => expect(onRead).toHaveBeenCalledWith({ itemType: 'qvRoutine', itemID: 3 }))

    // Taken before the event, so that one more request proves the background reload took place.
    const count = requestsTo(listing).length
    onRead.mockClear()
    rootBus.emit('newsArrived', Date.now() + 1)
    await vi.waitFor(() => expect(requestsTo(listing)).toHaveLength(count + 1))
    // Lets pending promises finish first; otherwise a mark that came late would go unnoticed by
    // the negative check.
    await flushPromises()
    expect(onRead).not.toHaveBeenCalled()
    // Opening an activity of the routine while its work is on show counts as reading, without
    // another load being asked for.
    rootBus.emit('openingActivity', new Cancellable(), { itemType: 'qvRoutine', itemID: 3 })
    await vi.waitFor(() => expect(onRead).toHaveBeenCalledWith({ itemType: 'qvRoutine', itemID: 3 }))
  },
)

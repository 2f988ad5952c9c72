import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { freshApp } from '@/core/session/testing/freshApp'
import '../list/useWorkListCtrl'
import '../overview/day/useWorkDay'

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
  onTestFinished(rootBus.on('itemRead', onRead))
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  return { scope, onRead }
}

it.each([
  ['list', '/housekeeping'],
  ['day overview', '/housekeeping/overview'],
])('marks the notifications of its routines read with each load of an empty %s', async (name, path) => {
  const { scope, onRead } = await openScreen(path)
  const { useWorkListCtrl } = await import('../list/useWorkListCtrl')
  const { useHousekeepingScreen } = await import('./useHousekeepingScreen')
  const { useWorkDay } = await import('../overview/day/useWorkDay')
  const reload = scope.run(() =>
    name === 'list'
      ? useWorkListCtrl('housekeeping').reload
      : useWorkDay(useHousekeepingScreen('housekeeping')).refresh,
  )
  await vi.waitFor(() => expect(onRead).toHaveBeenCalledWith({ itemType: 'qvRoutine', itemID: 3 }))
  onRead.mockClear()
  await reload?.()
  await vi.waitFor(() => expect(onRead).toHaveBeenCalledWith({ itemType: 'qvRoutine', itemID: 3 }))
})

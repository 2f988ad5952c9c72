/*
 * Checks the form for a new reading: which time a reading gets and keeps, and what becomes of it
 * when the answer to its saving is lost. The composable runs in a bare component that renders
 * nothing and is unmounted when the test ends. A fake server stands for the real one, and it plays
 * a lost connection by rejecting with the TypeError that a failed fetch gives. What is stored
 * before such a rejection decides what the form finds when it looks again.
 */
import { mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { toAsset, type AssetRecord } from '@/common/assets/assetRecord'
import { leftForms, type LeftForm } from '@/common/form/kept/leftForms'
import { fakeServer } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { startDays } from '@/lib/dates/currentTime'
import { toStamp } from '@/lib/dates/stamps'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { openForms } from '@/ui/fields/openForms'
import { useAddMeasurement } from './useAddMeasurement'

function openScreen(asset?: AssetRecord) {
  const setup = () => ({ ctrl: useAddMeasurement(() => asset) })
  const screen = mount(defineComponent({ setup, render: () => null }))
  onTestFinished(() => screen.unmount())
  return { screen, ctrl: screen.vm.ctrl }
}

test('a reading is of the time when it was taken, also if it comes back after the end of the app', async () => {
  // Only the date is faked. Timers and promises go on as usual, so the awaits below still settle.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 28, 9) })
  onTestFinished(() => void vi.useRealTimers())
  router.addRoute({ path: '/:any(.*)', component: {} })
  const { screen, ctrl } = openScreen()
  // Six hours pass while the form is empty, so its time has to move from 9 to 15 o'clock.
  vi.setSystemTime(new Date(2027, 0, 28, 15))
  startDays()
  await nextTick()
  const taken = toStamp(new Date())
  ctrl.quantity.value = 12.5
  // The value is in the form by now. Another two hours must leave the time at 15 o'clock.
  vi.setSystemTime(new Date(2027, 0, 28, 17))
  rootBus.emit('readAnew')
  await nextTick()
  expect(ctrl.measurementTime.value).toBe(taken)
  // The detour through JSON keeps only what would outlast the running app, so a date object or a
  // function in the kept input would show up as a failure.
  const kept = JSON.parse(JSON.stringify([...openForms][0]?.keep?.())) as LeftForm
  screen.unmount()

  vi.setSystemTime(new Date(2027, 0, 29, 9))
  // The `ID` has to be the one in the address below, by which the new screen finds its input.
  leftForms.value = [{ ...kept, ID: 'k', run: 'r', title: '', words: '' }]
  await router.push('/reading?reopened=k')
  const { quantity, measurementTime } = openScreen().ctrl
  expect([quantity.value, measurementTime.value]).toEqual([12.5, taken])
})

test('the question about a reading without an answer names it, beside what a colleague has read meanwhile', async () => {
  const time = toStamp(new Date())
  // Only the reading of measurements is answered, and it shows a 13 of the same time. The saving
  // of the 12 fails without a word on whether it arrived.
  fakeServer(({ path }) => {
    if (!path.endsWith('measurements.json')) return Promise.reject(new TypeError('Failed to fetch'))
    return { measurements: [{ ID: 4, value: 13, measurementTime: time }] }
  })
  const { ctrl } = openScreen(toAsset({ ID: 3, zubID: 1, counterUnit: 'm³' }))
  ctrl.quantity.value = 12
  await ctrl.submit()
  dialogs.dismissAll('cancel', { force: true })
  // Not awaited, because this attempt stays open until the member answers the question.
  void ctrl.submit()
  const question = await vi.waitUntil(() => dialogs.top, { interval: 1 })
  expect(question.props).toMatchObject({ subtitle: expect.stringContaining('“12 m³”') as string })
  dialogs.dismissAll('cancel', { force: true })
})

test('a reading without an answer is found by what its meter makes of it, and corrected as it was entered', async () => {
  let stored: number | undefined
  let taken = new Date()
  let isLineDown = false
  const seen = fakeServer(({ path, body }) => {
    const { value, measurementTime } =
      (body as { data?: { value?: number; measurementTime?: string } }).data ?? {}
    if (isLineDown) return Promise.reject(new TypeError('Failed to fetch'))
    if (path.endsWith('measurements.json'))
      return { measurements: stored ? [{ ID: 4, value: stored, measurementTime: toStamp(taken) }] : [] }
    if (path.endsWith('modifyMeasurement')) return { success: true }
    // The meter counts in tens: an entered 12 is stored as 120, and only the answer is lost.
    stored = Number(value) * 10
    taken = new Date(measurementTime ?? 0)
    // The line stays down after that, so the form cannot find out at once that the reading has
    // arrived.
    isLineDown = true
    return Promise.reject(new TypeError('Failed to fetch'))
  })
  // With 12 again, the stored 120 equals 12 times 10, so the reading counts as arrived and needs
  // no correction. With 13 it differs, and the stored one is corrected.
  for (const again of [12, 13]) {
    const { ctrl } = openScreen(toAsset({ ID: 3, zubID: 1, counterUnit: 'm³', counterFactor: 10 }))
    ctrl.quantity.value = 12
    await ctrl.submit()
    dialogs.dismissAll('cancel', { force: true })
    isLineDown = false
    ctrl.quantity.value = again
    await ctrl.submit()
    expect(dialogs.top).toBeUndefined()
  }
  const corrections = seen.filter(({ path }) => path.endsWith('modifyMeasurement'))
  // The arrays must agree in length as well, so this also proves that the round with 12 sent no
  // correction. The 13 goes out unconverted.
  expect(corrections).toMatchObject([{ body: { data: { value: 13 } } }])
})

test('the form of a reading closes once that turns out to have arrived', async () => {
  await router.push('/reading')
  // Only timeouts are faked here, so the test can skip the waiting between two attempts while the
  // date stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  let isLineDown = false
  const time = toStamp(new Date())
  fakeServer(({ path }) => {
    // The connection breaks with the saving and stays broken until the test restores it.
    isLineDown ||= path.endsWith('saveMeasurement')
    if (isLineDown) return Promise.reject(new TypeError('Failed to fetch'))
    return { measurements: [{ ID: 4, value: 12, measurementTime: time }] }
  })
  const { ctrl } = openScreen(toAsset({ ID: 3, zubID: 1, counterUnit: 'm³' }))
  ctrl.quantity.value = 12
  // The clock has to move while the submission is running, since that may itself wait for a faked
  // timeout.
  await Promise.all([ctrl.submit(), vi.advanceTimersByTimeAsync(2000)])
  expect(dialogs.top).toBeDefined()
  isLineDown = false
  // Nobody presses anything here: the form has to look again by itself, find the 12 and leave for
  // the asset.
  await vi.advanceTimersByTimeAsync(5000)
  expect([dialogs.top, router.currentRoute.value.path]).toEqual([undefined, '/assets/detail/3'])
})

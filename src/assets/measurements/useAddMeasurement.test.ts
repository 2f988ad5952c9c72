import { mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { leftForms, type LeftForm } from '@/common/form/leftForms'
import { router } from '@/core/navigation/router'
import { openForms } from '@/ui/fields/openForms'
import { useAddMeasurement } from './useAddMeasurement'

function openScreen() {
  const setup = () => ({ ctrl: useAddMeasurement(() => undefined) })
  const screen = mount(defineComponent({ setup, render: () => null }))
  onTestFinished(() => screen.unmount())
  return { screen, ctrl: screen.vm.ctrl }
}

test('a reading that comes back after the end of the app is of the time when it was taken', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 28, 9) })
  onTestFinished(() => void vi.useRealTimers())
  router.addRoute({ path: '/:any(.*)', component: {} })
  const { screen, ctrl } = openScreen()
  const taken = ctrl.measurementTime.value
  ctrl.quantity.value = 12.5
  const kept = JSON.parse(JSON.stringify([...openForms][0]?.keep?.())) as LeftForm
  screen.unmount()

  vi.setSystemTime(new Date(2027, 0, 29, 9))
  leftForms.value = [{ ...kept, ID: 'k', run: 'r', title: '', words: '' }]
  await router.push('/reading?reopened=k')
  const { quantity, measurementTime } = openScreen().ctrl
  expect([quantity.value, measurementTime.value]).toEqual([12.5, taken])
})

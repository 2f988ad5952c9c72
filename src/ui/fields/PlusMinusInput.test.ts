/*
 * Drives the stepper by its button and by typing, within the limits 0 and 5, and compares what the
 * parent holds with what the field shows.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import PlusMinusInput from './PlusMinusInput.vue'

test('an emptied field counts none, and what does not fit is told and not counted', async () => {
  const stepper = mount(PlusMinusInput, {
    props: {
      label: 'Towels',
      modelValue: 4,
      min: 0,
      max: 5,
      'onUpdate:modelValue': (modelValue: number) => stepper.setProps({ modelValue }),
    },
  })
  const field = stepper.get('input')
  const plus = stepper.get('[aria-label="Increase"]')
  // From 4 the first tap reaches 5, and the second stays at the maximum.
  await plus.trigger('click')
  await plus.trigger('click')
  expect(stepper.props('modelValue')).toBe(5)

  await field.setValue('')
  expect(stepper.props('modelValue')).toBe(0)
  await field.setValue('9')
  await field.trigger('blur')
  // The 0 of the emptied field is gone: the value is 5, as before the typing.
  expect([field.element.value, stepper.props('modelValue'), stepper.get('[role=alert]').text()]).toEqual([
    '9',
    5,
    'The number is too big! (0 – 5)',
  ])
  await field.setValue('3')
  expect([stepper.props('modelValue'), stepper.find('[role=alert]').exists()]).toEqual([3, false])
})

import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import PlusMinusInput from './PlusMinusInput.vue'

test('the model stays within its bounds while the field shows what is typed', async () => {
  const stepper = mount(PlusMinusInput, { props: { label: 'Towels', modelValue: 4, min: 1, max: 5 } })
  const field = stepper.get('input')
  const plus = stepper.get('[aria-label="Increase"]')
  await plus.trigger('click')
  await plus.trigger('click')
  for (const text of ['', 'x', '0', '9']) await field.setValue(text)

  expect(stepper.emitted('update:modelValue')).toEqual([[5], [1], [5]])
  expect(field.element.value).toBe('9')
  await field.trigger('blur')
  expect(field.element.value).toBe('5')
})

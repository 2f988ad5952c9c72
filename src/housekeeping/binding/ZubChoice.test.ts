/*
 * Pins which buttons ZubChoice shows: none for a single hotel, "All zubs" and each hotel for two,
 * and only the chosen hotel for eighty.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import ZubChoice from './ZubChoice.vue'

const hotels = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ ID: index + 1, name: `Hotel ${index + 1}` }))

test.each([
  [1, []],
  [2, ['All zubs', 'Hotel 1', 'Hotel 2']],
  [80, ['Hotel 2']],
])('with %i hotels it offers %j on the screen', (count, expected) => {
  const choice = mount(ZubChoice, { props: { zubs: hotels(count), offersAll: true, modelValue: 2 } })
  expect(choice.findAll('button').map((button) => button.text())).toEqual(expected)
})

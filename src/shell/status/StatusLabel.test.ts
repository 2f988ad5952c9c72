/*
 * Mounts the label and checks its inputs: a distribution drawn as a bar, a given text with its
 * class, and a tip that ends up in the `title` attribute.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import StatusLabel from './StatusLabel.vue'

it('splits the bar by the states that have recipients', () => {
  const label = mount(StatusLabel, { props: { distribution: { done: 3, pending: 1, inProgress: 0 } } })
  const segments = label
    .findAll('[data-tone]')
    .map((segment) => [segment.classes()[0], segment.attributes('style')])
  // Three of four recipients are done, so 3 / 4 gives 75% and 1 / 4 gives 25%. `inProgress` has
  // none and gets no segment.
  expect(segments).toEqual([
    ['status--done', 'width: 75%;'],
    ['status--pending', 'width: 25%;'],
  ])
  expect(label.text()).toBe('')
})

// A known state wins over the class. `constructor` is no state, so the class decides, and no
// inherited object member may be found for it.
it.each([
  [{ state: 'expired', stateClass: 'label-info' }, 'status--exp'],
  [{ state: 'constructor', stateClass: 'label-info' }, 'status--later'],
  [{ distribution: { done: 1 } }, 'status--multi'],
])('styles a given text with %j', (props, className) => {
  const label = mount(StatusLabel, { props: { ...props, stateText: 'Tomorrow' } })
  expect(label.text()).toBe('Tomorrow')
  expect(label.classes()).toContain(className)
})

it('shows only the text of a tip', () => {
  const label = mount(StatusLabel, {
    props: { state: 'done', tip: '<img onerror="run()">By Mara<br>R&amp;D' },
  })
  expect(label.attributes('title')).toBe('By Mara\nR&D')
})

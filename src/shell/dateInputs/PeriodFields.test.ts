/*
 * Checks how the two ends of a period follow each other: a start after the end moves the end
 * along, an end before the start moves the start, and an emptied end changes nothing else.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import DateTimePicker from './DateTimePicker.vue'
import PeriodFields from './PeriodFields.vue'

it.each([
  ['start', 20, [20, 20]],
  ['start', 11, [11, 12]],
  ['end', 5, [5, 5]],
  ['end', null, [10, null]],
] as const)('from 10 until 12, a new %s of %j gives %j', async (side, day, expected) => {
  const fields = mount(PeriodFields, {
    props: {
      start: 10,
      end: 12,
      'onUpdate:start': (start?: number | null) => fields.setProps({ start }),
      'onUpdate:end': (end?: number | null) => fields.setProps({ end }),
    },
  })
  // The first picker holds the start.
  fields.findAllComponents(DateTimePicker)[side === 'start' ? 0 : 1]?.vm.$emit('update:modelValue', day)
  await nextTick()
  expect([fields.props('start'), fields.props('end')]).toEqual(expected)
})

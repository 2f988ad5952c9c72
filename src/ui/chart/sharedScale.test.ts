/*
 * Mounts small charts that print their shared peak as text, some below a SharedScale and one
 * outside it, and changes a value to see the peak rise and fall.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import type { ChartData } from './chartData'
import { useSharedPeak } from './sharedScale'
import SharedScale from './SharedScale.vue'

const Chart = defineComponent({
  props: {
    label: { type: String, default: 'Repairs' },
    values: { type: Array<number>, required: true },
    stacked: Boolean,
  },
  setup(props) {
    const data: ChartData & { label: string } = {
      label: props.label,
      kind: 'bar',
      labels: ['Created', 'Done'],
      // A getter, so that the watcher in useSharedPeak reads the props anew and follows a change.
      get series() {
        return [{ values: props.values }, { values: [1, 1] }]
      },
      stacked: props.stacked,
    }
    const peak = useSharedPeak(data)
    return () => h('p', String(peak.value))
  },
})

it('gives charts that are compared the scale of the highest, and leaves others their own', async () => {
  const last = ref(9)
  const compared = mount(SharedScale, {
    slots: {
      default: () => [
        h(Chart, { values: [3, 4] }),
        h(Chart, { values: [last.value, 2], stacked: true }),
        h(Chart, { values: [50, 60], label: 'Guests' }),
      ],
    },
  })
  const peaks = () => compared.findAll('p').map((chart) => chart.text())
  last.value = 19
  await nextTick()
  // Stacked, the second chart reaches 19 + 1 = 20, which the first, at 4 by itself, takes over.
  expect(peaks()).toEqual(['20', '20', '60'])
  last.value = 2
  await nextTick()
  // Now both stacks are 3 high, so the first chart's 4 leads.
  expect(peaks()).toEqual(['4', '4', '60'])
  expect(mount(Chart, { props: { values: [70, 80] } }).text()).toBe('undefined')
})

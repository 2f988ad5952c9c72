/*
 * Mounts two components in turn and checks that a click close to where an earlier one landed is
 * ignored, while one further off gets through.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { secondTap } from '@/ui/gestures/secondTap'
import FoldSection from '@/ui/layout/FoldSection.vue'
import SectionToggle from './SectionToggle.vue'

const heard = vi.fn()
// Both cases share this mock, so calls left from the first would spoil the counts of the second.
beforeEach(() => heard.mockClear())

it.each([
  { name: 'a fold', mounted: () => mount(FoldSection, { props: { title: '', 'onUpdate:open': heard } }) },
  {
    name: 'a section of a list',
    mounted: () => mount(SectionToggle, { props: { title: '', count: 1, open: true, onToggle: heard } }),
  },
])('$name that comes under the thumb after "Send" takes no tap that was meant for it', ({ mounted }) => {
  const wrapper = mounted()
  document.body.append(wrapper.element as Element)
  const tap = (clientY: number) =>
    wrapper
      .get('button')
      .element.dispatchEvent(new MouseEvent('click', { detail: 1, clientY, bubbles: true }))
  // The earlier tap lands at 700. After `keepOut`, 705 is 5 pixels away and goes unheard, while
  // 300 is 400 away and counts.
  dispatchEvent(new MouseEvent('click', { detail: 1, clientY: 700 }))
  void secondTap.keepOut({ isSent: true })
  tap(705)
  expect(heard).not.toHaveBeenCalled()
  tap(300)
  expect(heard).toHaveBeenCalledOnce()
  wrapper.unmount()
})

/*
 * Mounts a small screen inside the boundary and lets it fail at two moments: during setup, where
 * the boundary must replace it, and in a click handler, where it must not. Either way the error
 * has to reach the app's own handler exactly once.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, type VNode } from 'vue'
import { dialogs } from '@/ui/dialogs/dialogs'
import ScreenBoundary from './ScreenBoundary.vue'

function fail(): never {
  throw new Error('broken')
}

async function show(setup: () => () => VNode) {
  const page = document.createElement('div')
  const screen = defineComponent(setup)
  const app = createApp(() => h(ScreenBoundary, null, () => h(screen)))
  // Set before mounting, since the first error already comes while the screen is set up.
  const report = (app.config.errorHandler = vi.fn())
  app.config.warnHandler = vi.fn()
  app.mount(page)
  await nextTick()
  return { page, report }
}

afterEach(() => dialogs.dismissAll())

it('stands in for a screen that cannot be set up, tells the member and lets the error be reported', async () => {
  // Here `fail` is the setup function itself, so nothing of the screen is ever rendered.
  const { page, report } = await show(fail)
  expect(page.textContent).toContain('Could not load')
  expect(dialogs.top?.props).toMatchObject({ config: { headline: 'Error on initScope!' } })
  expect(report).toHaveBeenCalledOnce()
})

it('leaves a running screen alone when one of its handlers throws', async () => {
  const { page, report } = await show(() => () => h('button', { onClick: fail }, 'Save'))
  page.querySelector('button')?.click()
  await nextTick()
  expect([page.textContent, dialogs.stack.length]).toEqual(['Save', 0])
  expect(report).toHaveBeenCalledOnce()
})

/*
 * Checks that header states stack up with the newest one showing, and that the back arrow depends
 * on the platform.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { pageHeader, usePageHeader } from './pageHeader'

it('follows the screen, also while it is covered, and returns with all its buttons', () => {
  const title = ref('Night shift')
  const screen = effectScope()
  screen.run(() => usePageHeader(() => ({ title: title.value, chatImage: 'team.png' })))
  const closePanel = pageHeader.takeOver({ title: 'Panel' })
  const closeDialog = pageHeader.takeOver({ title: 'Dialog' })

  // The entry is a getter, so a change made while it is covered shows once it is on top again.
  title.value = 'Early shift'
  closePanel()
  // The second call no longer finds its entry and must not remove the dialog's instead.
  closePanel()
  expect(pageHeader.state).toEqual({ title: 'Dialog' })
  closeDialog()
  expect(pageHeader.state).toEqual({ title: 'Early shift', chatImage: 'team.png' })
  screen.stop()
  expect(pageHeader.title).toBe('')
})

it.each([
  ['Android 14', true, false],
  ['Android 14', 'force', true],
  ['iPhone', true, true],
  ['iPhone', false, false],
] as const)('on %s, back: %s shows the arrow: %s', (userAgent, back, isShown) => {
  vi.stubGlobal('navigator', { userAgent })
  const restore = pageHeader.takeOver({ title: '', back })
  expect(pageHeader.backButton).toBe(isShown)
  restore()
})

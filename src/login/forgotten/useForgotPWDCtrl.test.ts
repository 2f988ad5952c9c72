/*
 * Checks that a request without any name sets an error, and that typing a surname clears it.
 */
import { effectScope, nextTick } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { useForgotPWDCtrl } from './useForgotPWDCtrl'

it('asks for a name only until there is one', async () => {
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const ctrl = scope.run(useForgotPWDCtrl)
  await ctrl?.requestNewPassword()
  expect(ctrl?.error).toBe('Please enter your name.')
  if (ctrl) ctrl.surname = 'Novak'
  // Vue runs watchers after the current tick, so the error is still there until then.
  await nextTick()
  expect(ctrl?.error).toBe('')
})

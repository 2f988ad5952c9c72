/*
 * Runs `showSetUpFailure` twice against a mocked `confirmModal`, whose result is fixed to the
 * ignore button, and reads the dialog's options from the recorded call.
 */
import { expect, it, vi } from 'vitest'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { showSetUpFailure } from './screenGuard'

it('shows a failed set-up as text, until the member ignores it on that path', async () => {
  const result = Promise.resolve({ id: 'ignore', text: 'Ignore' })
  const open = vi
    .spyOn(confirmModal, 'openInApp')
    .mockReturnValue({ result, close: vi.fn(), dismiss: vi.fn() })
  const failure = new Error('<img src=x>')

  showSetUpFailure(failure)
  expect(open.mock.calls[0]?.[0].text).toContain('&lt;img src=x&gt;')
  expect(open.mock.calls[0]?.[0].text).not.toContain('<img')
  // The path is silenced only once the dialog's result has been awaited, so the second call must
  // wait a turn.
  await new Promise((resolve) => setTimeout(resolve))
  showSetUpFailure(failure)
  expect(open).toHaveBeenCalledOnce()
})

import { expect, it, vi } from 'vitest'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { guardSetUp } from './screenGuard'

it('shows a failed set-up as text, until the member ignores it on that path', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const result = Promise.resolve({ id: 'ignore', text: 'Ignore' })
  const open = vi.spyOn(confirmModal, 'openInApp').mockReturnValue({ result, close: vi.fn(), dismiss: vi.fn() })
  const failing = () => {
    throw new Error('<img src=x>')
  }

  guardSetUp(failing)
  expect(open.mock.calls[0]?.[0].text).toContain('&lt;img src=x&gt;')
  expect(open.mock.calls[0]?.[0].text).not.toContain('<img')
  await new Promise((resolve) => setTimeout(resolve))
  guardSetUp(failing)
  expect(open).toHaveBeenCalledOnce()
})

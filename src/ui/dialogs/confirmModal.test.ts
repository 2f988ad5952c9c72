/*
 * Checks both ways of asking: through a stubbed phone dialog, whose numeric answer becomes a
 * button or a dismissal, and through the in-app dialog on the shared stack.
 */
import { describe, expect, it, vi } from 'vitest'
import { dialogs as nativeDialogs } from '@/platform/dialogs'
import { confirmModal } from './confirmModal'
import { DialogDismissed } from './DialogDismissed'
import { dialogs } from './dialogs'

const buttons = [
  { id: 'cancel', text: 'Cancel' },
  { id: 'delete', text: 'Delete' },
]

describe('on a phone with its own dialogs', () => {
  // Positions count from 1, so 2 picks buttons[1], and 0 matches no button.
  function answerWith(position: number) {
    vi.spyOn(nativeDialogs, 'isAvailable', 'get').mockReturnValue(true)
    return vi.spyOn(nativeDialogs, 'confirm').mockResolvedValue(position)
  }

  it('asks there and resolves with the button at the chosen position', async () => {
    const confirm = answerWith(2)
    const description = [{ content: 'One' }, { content: 'Two' }]
    const handle = confirmModal.open({ headline: 'Sure?', text: 'Gone: ', description, buttons })

    await expect(handle.result).resolves.toBe(buttons[1])
    // Already set here, because open attaches its own handler to the result before the test awaits
    // it.
    expect(handle.btn).toBe(buttons[1])
    expect(confirm).toHaveBeenCalledWith({
      title: 'Sure?',
      message: 'Gone: One Two ',
      buttons: ['Cancel', 'Delete'],
    })
    expect(dialogs.top).toBeUndefined()
  })

  it('is dismissed when no button was chosen', async () => {
    answerWith(0)
    await expect(confirmModal.open({ buttons }).result).rejects.toEqual(
      new DialogDismissed('dialog canceled'),
    )
  })
})

it('takes back as the cancel of the in-app dialog', async () => {
  const { result } = confirmModal.open({ buttons })
  // The dialog itself rejects with 'backPressed'; openInApp turns that into the reason expected
  // below.
  dialogs.top?.leave('backPressed')
  await expect(result).rejects.toEqual(new DialogDismissed('x clicked'))
})

/*
 * Sends the same Enter twice, once while composing, and checks that only the other reaches the
 * field.
 */
import { expect, it, vi } from 'vitest'
import { startCompositionGuard } from './composition'

it('keeps the Enter that picks a composed word from the field', () => {
  startCompositionGuard()
  const submit = vi.fn()
  // It has to be in the document, or its events would never pass the guard's listener there.
  const field = document.body.appendChild(document.createElement('input'))
  field.addEventListener('keydown', submit)
  const press = (isComposing: boolean) =>
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing, bubbles: true }))

  press(true)
  expect(submit).not.toHaveBeenCalled()
  press(false)
  expect(submit).toHaveBeenCalledOnce()
})

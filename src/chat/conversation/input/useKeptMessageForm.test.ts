/*
 * Checks that an unsent text moves along when chat 5 is replaced by chat 6, by reading it from the
 * draft of the new one.
 */
import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { messageDraft } from '../../core/messageDraft'
import { tmpChats } from '../../core/tmpChats'
import { useKeptMessageForm } from './useKeptMessageForm'

test('what is being typed goes along when the chat goes on in another one', async () => {
  // Stopping the scope runs the form's cleanup, as leaving the screen would.
  const screen = effectScope()
  const form = screen.run(() => useKeptMessageForm(5, () => Promise.resolve()))
  if (!form) throw new Error('There is no form')
  form.text.value = 'See you there'
  await tmpChats.replaceBy(5, 6)
  screen.stop()
  expect(await messageDraft(6).read()).toMatchObject({ text: 'See you there' })
})

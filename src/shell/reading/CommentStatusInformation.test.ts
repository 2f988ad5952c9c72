/*
 * Checks that the status mark's title tells of the furthest stage a message has reached, and that
 * an error outranks a sent time.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { getDateTimeText } from '@/core/dates/dateTexts'
import CommentStatusInformation from './CommentStatusInformation.vue'

const [sent, delivered, read] = [1_700_000_000, 1_700_000_600, 1_700_009_000]

test.each([
  [{ error: true, sent }, 'Message could not be sent.'],
  [{ sent, delivered: null, read: null }, `Sent: ${getDateTimeText(sent)}`],
  [{ sent, delivered }, `Delivered: ${getDateTimeText(delivered)}`],
  [{ sent, delivered, read }, `Read: ${getDateTimeText(read)}`],
  [{}, undefined],
])('a message with the status %j says how far it has got', (status, text) => {
  // An empty status renders no titled element, and reading attributes from a wrapper that found
  // nothing would throw.
  const mark = mount(CommentStatusInformation, { props: { status } }).find('[title]')
  expect(mark.exists() ? mark.attributes('title') : undefined).toBe(text)
})

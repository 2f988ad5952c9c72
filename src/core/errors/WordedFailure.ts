/** Something the member asked for could not be done, and the message tells them why, in their language. */
export class WordedFailure extends Error {
  override readonly name = 'WordedFailure'
}

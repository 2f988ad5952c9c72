import type { LostAnswer } from '@/core/errors/lostAnswer'
import { unclear, type Outcome } from '@/core/errors/outcome'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'

/** Mostly the server can be asked at once what has come of a write, and then nobody has to hear of a lost answer. */
const PATIENCE_MS = 2000
/** With growing pauses, they take 15 seconds. */
const MOST_LOOKS = 3

interface KeepLookingOptions<Answer> {
  find: () => Promise<Outcome<Answer>>
  /** Something new may be there without being found, and is never said not to be. */
  isNew: boolean
  /** Not once it has been sent again: that try speaks for itself. */
  isLatest: () => boolean
  /** Takes what is found only after the member has heard of the lost answer, wherever they are by then. */
  onLate: (answer: Answer) => unknown
}

/** Goes on asking after a lost answer. Gives what is found soon, or rejects with `lost`, which hears of the rest. */
export async function keepLooking<Answer>(
  lost: LostAnswer,
  { find, isNew, isLatest, onLate }: KeepLookingOptions<Answer>,
): Promise<Answer> {
  let looks = 0
  async function look(): Promise<Outcome<Answer>> {
    if (!isLatest()) return unclear
    const outcome = await find()
    // The server may still be at work on it.
    if (outcome.is === 'missing' && ++looks < MOST_LOOKS) throw lost
    return outcome
  }

  function tellLate(outcome: Outcome<Answer>): void {
    if (!isLatest() || outcome.is === 'unclear' || (outcome.is === 'missing' && isNew)) return
    // The message about it goes first, since nobody is led on from under a dialog.
    lost.isDone.value = outcome.is === 'there'
    if (outcome.is === 'there') onLate(outcome.answer)
  }

  const finding = detached(() => untilAnswered(look))
  const soon = await within(PATIENCE_MS, finding)
  if (soon?.is === 'there') return soon.answer
  void finding.then(tellLate)
  throw lost
}

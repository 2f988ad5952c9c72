import { LostAnswer } from '@/core/errors/lostAnswer'
import { unclear, type Outcome } from '@/core/errors/outcome'
import { isFinalRefusal } from '@/core/http/refusals'
import { within } from '@/lib/within'
import type { SentTry } from '@/ui/fields/openForms'
import { askWhetherSent } from './askWhetherSent'

/** How things stand before the next try. */
interface Standing<Answer> {
  /** The former try is there, and nothing has to be sent any more. */
  done?: { answer: Answer }
  /** What may have arrived, and would be changed by the next one. */
  before?: SentTry
}

/** How the app finds out what has become of a try. */
export interface Inquiry<Answer> {
  /** By itself. */
  find: (tried: SentTry) => Promise<Outcome<Answer>>
  /** Before anything else is sent: where nothing tells, the member is asked. */
  settle: (former: SentTry) => Promise<Standing<Answer>>
}

interface ItemInquiryOptions<Answer> {
  findOut: (tried: SentTry) => Promise<Outcome<Answer>>
  /** Sent twice it comes to the same. */
  isRepeatable: boolean
  excerpt: () => string | undefined
}

/** The buttons of an item wait for it, and the line may be silent. */
const LONGEST_LOOK_MS = 10_000

/** For a change, by the state of its item. */
export function inquireOfItem<Answer>({
  findOut,
  isRepeatable,
  excerpt,
}: ItemInquiryOptions<Answer>): Inquiry<Answer> {
  async function find(tried: SentTry): Promise<Outcome<Answer>> {
    const finding = findOut(tried).catch((failure: unknown) => {
      if (isFinalRefusal(failure)) return unclear
      throw failure
    })
    const outcome = await within(LONGEST_LOOK_MS, finding)
    if (!outcome) throw new LostAnswer(undefined)
    return outcome
  }

  return {
    find,
    async settle(former) {
      const outcome = await find(former)
      if (outcome.is === 'there') return { done: outcome }
      if (isRepeatable) return { before: former }
      if (outcome.is === 'unclear') await askWhetherSent(excerpt(), undefined)
      return {}
    },
  }
}

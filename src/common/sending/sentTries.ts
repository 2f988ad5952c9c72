import type { SentTry } from '@/ui/fields/openForms'
import { storedList } from '../unsent/storedList'

const MOST = 50

interface Noted {
  ID: string
  tried: SentTry
}

const stored = storedList<Noted>('tries')

/** The tries of others for the same kind of entry. */
const besides = (list: readonly Noted[], ID?: string, kind?: string) =>
  list.flatMap((one) => (kind && one.ID !== ID && one.tried.kind === kind ? one.tried : []))

const withTry = (list: Noted[], ID: string, tried?: SentTry) =>
  [...list.filter((one) => one.ID !== ID), ...(tried ? [{ ID, tried }] : [])].slice(-MOST)

/**
 * The latest new entries that this phone has sent: what each form has said until the server answers, also if it was given up since,
 * and after that which entry has come of it.
 */
export const sentTries = {
  of: async (ID: string) => (await stored.read()).find((one) => one.ID === ID)?.tried,

  besides: async (ID?: string, kind?: string) => besides(await stored.read(), ID, kind),

  note: (ID: string, tried?: SentTry) => stored.update((list) => withTry(list, ID, tried)),

  /** Notes which entry has come of a try, unless that is known to be another's. */
  async claim(ID: string | undefined, tried: SentTry): Promise<boolean> {
    if (!ID || !tried.kind) return true
    let isFree = true
    await stored.update((list) => {
      isFree = !besides(list, ID, tried.kind).some(({ arrived }) => arrived?.ID === tried.arrived?.ID)
      return isFree ? withTry(list, ID, tried) : list
    })
    return isFree
  },
}

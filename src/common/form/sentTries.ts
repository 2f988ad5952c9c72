import type { SentTry } from '@/ui/fields/openForms'
import { storedList } from '../unsent/storedList'

const MOST = 50

const stored = storedList<{ ID: string; tried: SentTry }>('tries')

/**
 * The latest new entries that this phone has sent: what each form has said until the server answers, also if it was given up since,
 * and after that which entry has come of it.
 */
export const sentTries = {
  of: async (ID: string) => (await stored.read()).find((one) => one.ID === ID)?.tried,

  besides: async (ID: string | undefined, kind: string | undefined) =>
    (await stored.read()).flatMap((one) =>
      kind && one.ID !== ID && one.tried.kind === kind ? one.tried : [],
    ),

  note: (ID: string, tried?: SentTry) =>
    stored.update((list) =>
      [...list.filter((one) => one.ID !== ID), ...(tried ? [{ ID, tried }] : [])].slice(-MOST),
    ),
}

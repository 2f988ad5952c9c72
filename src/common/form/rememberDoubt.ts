import { watch } from 'vue'
import { detached } from '@/lib/detached'
import { mayHaveArrived, type OpenForm } from '@/ui/fields/openForms'
import { storedList } from '../unsent/storedList'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    /** Tells what has asked for the entry from all else, if it will ask again for as long as it knows of none. */
    askedBy?: string
  }
}

const doubts = storedList<{ ID: string }>('doubts')

/**
 * Keeps on the phone that the form's entry may have arrived, also when the form has been given up. The next one that is asked for
 * by the same then looks for it before it sends another.
 */
export function rememberDoubt(open: OpenForm, askedBy: string): void {
  void doubts.read().then((list) => (open.doubt.isInDoubt ||= list.some(({ ID }) => ID === askedBy)))
  detached(() =>
    watch(
      () => mayHaveArrived(open),
      (isPossible) =>
        doubts.update((list) => [
          ...list.filter(({ ID }) => ID !== askedBy),
          ...(isPossible ? [{ ID: askedBy }] : []),
        ]),
    ),
  )
}

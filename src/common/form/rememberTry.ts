import { watch } from 'vue'
import { detached } from '@/lib/detached'
import type { OpenForm, SentTry } from '@/ui/fields/openForms'
import { storedList } from '../unsent/storedList'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    /** Tells what has asked for the entry from all else, if it will ask again for as long as it knows of none. */
    askedBy?: string
  }
}

const tries = storedList<{ ID: string; tried: SentTry }>('tries')

/**
 * Keeps on the phone what was last sent of the form, also when the form has been given up. The next one that is asked for by the
 * same then looks for its entry before it sends another.
 */
export function rememberTry(form: OpenForm, askedBy: string): void {
  void tries.read().then((list) => form.noteTry(form.tried ?? list.find(({ ID }) => ID === askedBy)?.tried))
  detached(() =>
    watch(
      () => form.tried,
      (tried) =>
        tries.update((list) => [
          ...list.filter(({ ID }) => ID !== askedBy),
          ...(tried ? [{ ID: askedBy, tried }] : []),
        ]),
    ),
  )
}

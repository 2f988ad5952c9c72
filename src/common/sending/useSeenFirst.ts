import { useOpenForm } from '@/ui/fields/openForms'
import { saysSame } from './written'
import { OtherResponse } from './otherResponse'

interface Seen<Entry> {
  /** Reads the entry anew. Nothing where the save is not to wait for it any longer. */
  read: () => Promise<Entry | undefined>
  /** What the sheet sets, as its fields would say it. */
  says: (entry: Entry) => object
  /** The same for reading. */
  inWords: (entry: Entry) => string
}

/**
 * For a sheet that sets something as a whole, such as a state with its reason. Gives its `catchUp`: what colleagues have made of it
 * since it was as `shown` is read before it is replaced.
 */
export function useSeenFirst<Entry>(shown: Entry, { read, says, inWords }: Seen<NoInfer<Entry>>) {
  const form = useOpenForm()
  let seen = says(shown)
  return async (): Promise<void> => {
    const entry = await read()
    if (!entry) return
    const now = says(entry)
    if ([seen, form.contents?.(), form.tried?.said].some((known) => saysSame(now, known))) return
    throw new OtherResponse([inWords(entry)], () => (seen = now))
  }
}

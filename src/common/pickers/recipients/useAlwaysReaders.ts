import { computed, type WatchSource } from 'vue'
import { ajax } from '@/core/http/ajax'
import { useLoadOnce } from '@/core/http/useLoad'
import type { RecipientEntry } from '@/shell/recipients/recipientEntry'
import { recipientNames } from '@/shell/recipients/recipientNames'
import { toRecipientSet, type WireRecipientSet } from '@/shell/recipients/recipientSet'

type Field = 'notPublicRead' | 'notPublicEdit'
type ReadersAnswer = Partial<Record<Field, WireRecipientSet | RecipientEntry[] | null>>

/** The names of those who may read an entry of this kind, or edit it, even if it is not public; "" for nobody. */
export function useAlwaysReaders(
  address: string,
  body: () => { zubID: number },
  subject: WatchSource,
  field: Field = 'notPublicRead',
) {
  const { data } = useLoadOnce(
    () =>
      ajax<ReadersAnswer>(address)
        .postc(body())
        .map((answer) => toRecipientSet(answer[field] ?? {})),
    subject,
  )
  return computed(() => (data.value ? recipientNames(data.value) : ''))
}

import { computed, type WatchSource } from 'vue'
import { ajax } from '@/core/http/ajax'
import { useLoad } from '@/core/http/useLoad'
import { getGroupName } from '@/shell/groups/groups'
import { fromName } from '@/shell/members/memberLookup'
import type { RecipientEntry } from '@/shell/recipients/recipientEntry'
import { toRecipientSet, type WireRecipientSet } from '@/shell/recipients/recipientSet'
import { getListAsText } from '@/shell/screen/getListAsText'

interface ReadersAnswer {
  notPublicRead?: WireRecipientSet | RecipientEntry[] | null
}

/** The names of those who may read an entry of this kind even if it is not public; "" when there are none. */
export function useAlwaysReaders(address: string, body: () => { zubID: number }, subject: WatchSource) {
  const { data } = useLoad(
    () =>
      ajax<ReadersAnswer>(address)
        .postc(body())
        .map(({ notPublicRead }) => toRecipientSet(notPublicRead ?? {})),
    subject,
  )
  return computed(() => {
    const { group = [], user = [] } = data.value ?? {}
    return getListAsText([...group.map(getGroupName), ...user.map((ID) => fromName(ID))])
  })
}

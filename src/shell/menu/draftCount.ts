import { ref } from 'vue'
import { ajax } from '@/core/http/ajax'
import { toList, type WireList } from '@/lib/wire'
import { routeExists } from '../screen/routeExists'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** A draft was saved or deleted. */
    draftChange: []
  }
}

interface DraftsAnswer {
  drafts?: WireList<WireList<unknown>>
}

export const draftCount = ref(0)

/** A failure leaves the count as it was. */
export async function loadDrafts(): Promise<void> {
  if (!routeExists('/drafts')) return
  const answer = await ajax<DraftsAnswer | null>('templates/drafts.json')
    .get(false)
    .catch(() => null)
  if (answer?.drafts) draftCount.value = toList(answer.drafts).flatMap((group) => toList(group)).length
}

import { computed } from 'vue'
import { useLoadOnce } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { userCore } from '@/core/session/userCore'
import { chatApi } from '../core/chatApi'
import { reportAndThrow } from '../core/chatErrorHandler'
import { keepFor } from '../core/keepFor'

/** A screen and its filter ask at the same time. */
const askNetworks = keepFor(0, () =>
  chatApi.getChatZubs().catch(reportAndThrow('chatApi.getChatZubs', 'Failed to load network options')),
)

/** The networks in which the member can chat. Until the server has said, what their rights allow stands in. */
export function useNetworks() {
  const { data } = useLoadOnce(() => askNetworks(userCore.get().ID))
  return computed(
    () =>
      data.value ??
      user
        .getSortedZubs()
        .filter(({ ID, products }) => products.includes('chat') && rights.hasAccess(ID, 'chat', 'accessChat'))
        .map(({ ID }) => ID),
  )
}

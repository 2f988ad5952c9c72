import { computed } from 'vue'
import { useLoadOnce } from '@/core/http/useLoad'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'

/** The networks in which the member can chat. Until the server has said, what their rights allow stands in. */
export function useNetworks() {
  const { data } = useLoadOnce(() =>
    chatApi.getChatZubs().catch((error: unknown) => {
      reportError('chatApi.getChatZubs', 'Failed to load network options')(error)
      throw error
    }),
  )
  return computed(
    () =>
      data.value ??
      user
        .getSortedZubs()
        .filter(({ ID, products }) => products.includes('chat') && rights.hasAccess(ID, 'chat', 'accessChat'))
        .map(({ ID }) => ID),
  )
}

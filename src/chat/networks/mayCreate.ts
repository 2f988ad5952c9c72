import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'

/** Whether the member may start chats of that kind, which their first network with the chat decides. */
export function mayCreate(right: 'createChat' | 'createChatGroup'): boolean {
  const network = user.getSortedZubs().find(({ products }) => products.includes('chat'))
  return network !== undefined && rights.hasAccess(network.ID, 'chat', right)
}

import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'

/** Whether some zub of the member has the product and gives them the right. */
function mayUse(product: string, area: string, action: string): boolean {
  return zubs.getArray().some(({ ID }) => user.hasProduct(product, ID) && rights.hasAccess(ID, area, action))
}

export const mayChat = () => mayUse('chat', 'chat', 'accessChat')
export const mayReadMoments = () => mayUse('moments', 'moment', 'read')

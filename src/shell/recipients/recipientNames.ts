import { getGroupName } from '../groups/groups'
import { fromName } from '../members/memberLookup'
import { getListAsText } from '../screen/getListAsText'
import type { RecipientSet } from './recipientSet'

/** "Front office, Housekeeping and Jonas Weller". Reactive: a member's name may come later. */
export const recipientNames = ({ group, user }: RecipientSet): string =>
  getListAsText([...group.map(getGroupName), ...user.map((ID) => fromName(ID))])

import type { UserRecord } from '@/core/members/records'
import type { GroupRecord } from '@/core/zubs/records'
import { getGroupName } from '../groups/groups'
import { fromName } from '../members/memberLookup'
import { getListAsText } from '../screen/getListAsText'
import type { RecipientSet } from './recipientSet'

/** "Front office, Jonas Weller". Reactive, like the other one. */
export const namesOf = (records: readonly (GroupRecord | UserRecord)[]): string =>
  records
    .map((record) => ('isPublic' in record ? getGroupName(record.ID) : fromName(record.ID)))
    .filter(Boolean)
    .join(', ')

/** "Front office, Housekeeping and Jonas Weller". Reactive: a member's name may come later. */
export const recipientNames = ({ group, user }: RecipientSet): string =>
  getListAsText([...group.map(getGroupName), ...user.map((ID) => fromName(ID))])

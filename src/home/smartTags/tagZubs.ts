import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'

/** The zubs in which the member may edit tags. Reactive. */
export const tagZubs = () => user.getSortedZubs().filter(({ ID }) => rights.hasAccess(ID, 'tag', 'edit'))

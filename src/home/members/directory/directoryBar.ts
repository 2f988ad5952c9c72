/*
 * Describes the bar above the member directory: filters by zub and group, the sort orders and the
 * button for a new member. It is a function of the current filters, because the choice of groups
 * depends on the zub.
 */
import { UserRoundPlus } from 'lucide'
import { recipientFilter } from '@/common/pickers/filters/pickerFilters'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t } from '@/i18n/lang'
import { parseId } from '@/lib/wire'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import type { Filters } from '@/shell/list/filters/filters'

export function directoryBar({ zubID }: Filters): BarConfig {
  // With a single zub there is nothing to choose, and the first filter becomes false. "All" has no
  // value, so choosing it means no zub.
  const filterZubs = user.getSortedZubs()
  // A new member is offered for the current zub, whichever one the list is filtered by, and just
  // to its admins. Others get an empty list of zubs.
  const { zub } = zubGlobals
  return {
    filters: [
      filterZubs.length > 1 && {
        kind: 'choice',
        key: 'zubID',
        label: t('Network', 'user'),
        options: [
          { label: t('All', 'user') },
          ...filterZubs.map(({ ID, name }) => ({ label: name, value: String(ID) })),
        ],
      },
      recipientFilter(t('Filter for group', 'mobileApp'), {
        groupKey: 'groupID',
        zubIDs: [parseId(zubID) ?? []].flat(),
      }),
    ],
    sorts: [
      { value: 'surName', label: t('sort_surname_prename', 'members') },
      { value: 'givenName', label: t('sort_prename_surname', 'members') },
      { value: 'position', label: t('sort_position', 'members') },
      { value: 'department', label: t('sort_department', 'members') },
      { value: 'lastLogin', label: t('sort_lastLogin', 'members') },
    ],
    create: {
      kinds: [
        {
          label: t('New member', 'header'),
          icon: UserRoundPlus,
          zubs: zub && user.getUserIsAdmin(user.get(), zub.ID) ? [zub] : [],
        },
      ],
      createItem: () => router.push('/settings/profileSettings'),
    },
  }
}

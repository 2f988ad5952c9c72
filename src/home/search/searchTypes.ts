/*
 * Lists the item types for the search filter as value and label pairs. Modules come first in the
 * order of the table, then the tools, and members close the list for everyone.
 */
import type { ModuleKey } from '@/core/session/memberZubs'
import type { Wording } from '@/core/zubs/records'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubTitle } from '@/core/zubs/wording'
import { t, tKey } from '@/i18n/lang'

type Tool = Pick<TmToolRecord, 'name' | 'v2_tasks_type' | 'searchType'>

/** The kinds of item that a member with these modules and tools can narrow a search to. */
export function searchTypes(modules: readonly ModuleKey[], tools: readonly Tool[], wording?: Wording) {
  // The numbers are the filter values sent with the search. The order of the rows is the order on
  // screen, whatever order the modules arrive in.
  const byModule: [ModuleKey, string, string][] = [
    ['handovers', '1', zubTitle('handovers', wording)],
    ['news', '3', t('News', 'search')],
    ['ideas', '2', t('Ideas', 'search')],
    ['handbook', '4', zubTitle('handbook', wording)],
    ['tasks2', '9', t('Tasks', 'search')],
    ['calendar2', '11', t('Calendar', 'search')],
    ['repairTool', '10', t('Repair', 'search')],
    ['guestRequest', '12', t('Guest requests', 'search')],
  ]
  return [
    ...byModule.filter(([module]) => modules.includes(module)).map(([, value, label]) => ({ value, label })),
    ...tools.flatMap(({ name, v2_tasks_type, searchType }) => {
      // TOOL1 has a fixed value; another tool uses its own searchType and is left out when that is
      // empty.
      const value = v2_tasks_type === 'TOOL1' ? '14' : searchType
      return value ? { value, label: tKey(name, 'tmTool') } : []
    }),
    { value: '5', label: zubTitle('members', wording) },
  ]
}

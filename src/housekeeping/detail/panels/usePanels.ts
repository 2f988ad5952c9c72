import { computed, ref } from 'vue'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { Choice } from '@/ui/fields/choice'
import type { MinibarCtrl } from '../../minibar/useMinibarCtrl'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { WorkContext } from '../workContext'
import { routineNameOf } from './routineName'

type Panel = 'overview' | 'previous' | 'work' | 'followUp' | 'minibar' | 'history'

/** The panels that the member may see, and the one on show. */
export function usePanels({ work, variant, may, isManager, hasProduct }: WorkContext, minibar: MinibarCtrl) {
  const tabs = computed((): Choice<Panel>[] => {
    const { previousWork, followUpWork, statusChanges, userID } = work.value
    const seesWork = isManager.value || (may('read') && userID === user.get().ID)
    const seesOverview = (isManager.value || may('readOther')) && statusChanges.length > 0
    // A guest room's tab is there from the start: arriving late, it would push the others from under the thumb.
    const expectsMinibar = minibar.isFirstLoad && work.value.workUnit.roomType === 'room'
    const hasMinibar =
      expectsMinibar || minibar.minibarList.length > 0 || minibar.load.failure.value !== undefined
    const tab = (value: Panel, label: string | false | undefined) => (label ? [{ value, label }] : [])
    return [
      ...tab('overview', seesOverview && t('Overview', 'housekeeping')),
      ...tab('previous', seesWork && previousWork && routineNameOf(previousWork)),
      ...tab('work', seesWork && routineNameOf(work.value)),
      ...tab('followUp', isManager.value && followUpWork && routineNameOf(followUpWork)),
      ...tab('minibar', hasMinibar && t('Minibar', 'housekeeping')),
      ...tab('history', variant.hasRoomTools && hasProduct('qvHistoryTab') && t('History', 'housekeeping')),
    ]
  })
  const isOffered = (name: Panel) => tabs.value.some(({ value }) => value === name)

  // Settled on entry: an overview that appears with the first start must not take the checklist away.
  const first = isOffered('overview') ? 'overview' : 'work'
  const wanted = ref<Panel>(first)
  const panel = computed<Panel | undefined>({
    get: () => (isOffered(wanted.value) ? wanted.value : tabs.value[0]?.value),
    set: (name = 'work') => (wanted.value = name),
  })

  const panelWork = computed((): WorkGroupRecord | undefined => {
    if (panel.value === 'previous') return work.value.previousWork
    if (panel.value === 'followUp') return work.value.followUpWork
    return panel.value === 'work' ? work.value : undefined
  })

  return { tabs, panel, panelWork }
}

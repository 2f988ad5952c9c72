import { computed, ref } from 'vue'
import { t } from '@/i18n/lang'
import { mayReadMoments } from '@/shell/menu/menuRights'
import type { Choice } from '@/ui/fields/choice'
import type { StreamType } from '../../stream/streams'

/** What a member's page shows below its head: what they have done, or the moments that they have shared. */
export function useStreamTabs({
  hasActivities,
  hasMomentsFeed,
}: {
  hasActivities: () => boolean
  hasMomentsFeed: boolean
}) {
  const chosen = ref<StreamType>('Activitystream')

  const tabs = computed(() => {
    const all: (Choice<StreamType> | false)[] = [
      hasActivities() && { value: 'Activitystream', label: t('Activitystream', 'home') },
      hasMomentsFeed && mayReadMoments() && { value: 'Moments', label: t('Moments', 'home') },
    ]
    return all.filter((tab) => tab !== false)
  })

  /** Nothing where neither can be shown. */
  const stream = computed({
    get: () => (tabs.value.find(({ value }) => value === chosen.value) ?? tabs.value[0])?.value,
    set: (type) => {
      if (type) chosen.value = type
    },
  })

  return { tabs, stream }
}

import { computed, type Ref } from 'vue'
import { today } from '@/common/housekeeping/day'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { WorkDetails } from './detailApi'
import type { DetailVariant } from './variants'

export interface WorkSource {
  /** A new record with every load. */
  details: Readonly<Ref<WorkDetails>>
  variant: DetailVariant
  reload: () => Promise<void>
}

/** What the pieces of the detail screen share: the work, and the member's rights and products in its zub. */
export function createWorkContext(source: WorkSource) {
  const work = computed(() => source.details.value.work)
  const may = (...actions: string[]) =>
    actions.some((action) => rights.hasAccess(work.value.zubID, source.variant.type, action))

  return {
    ...source,
    work,
    /** The settings of the work's zub. */
    settings: computed(() => qvFinishSetup.stateOf(work.value)?.settings.basicSettings ?? {}),
    may,
    hasProduct: (...products: string[]) => products.some((name) => user.hasProduct(name, work.value.zubID)),
    isManager: computed(() => may('manage', 'administrate')),
    isToday: computed(() => work.value.date === getDateTextFromSeconds(today())),
  }
}

export type WorkContext = ReturnType<typeof createWorkContext>

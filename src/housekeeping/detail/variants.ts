import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { t } from '@/i18n/lang'
import type { WorkGroupRecord } from '../works/workRecords'
import type { LabelAction } from './detailApi'
import { cleaningRow, maintenanceRow, type RowFacts } from './panels/overviewRows'

/** Where the details of housekeeping and of preventive maintenance differ. */
export interface DetailVariant {
  type: BasicSettingsType
  itemType: string
  /** The flags that make a work an additional task. */
  additionalFlags: string[]
  /** Guests may do without the work: "do not disturb", "no cleaning", and the green option of a reservation. */
  guestsMayDecline: boolean
  /** The minibar, the history and the room's status. */
  hasRoomTools: boolean
  offersUnassign: boolean
  listsAssetRepairs: boolean
  /** For a label that has no button text of its own. */
  labelText(label: LabelRecord, action: LabelAction): string
  overviewRow(work: WorkGroupRecord): RowFacts
}

export const DETAIL_VARIANTS: Record<BasicSettingsType, DetailVariant> = {
  housekeeping: {
    type: 'housekeeping',
    itemType: 'qvWorkGroup',
    additionalFlags: ['miniWork', 'isRefresh', 'extraWork'],
    guestsMayDecline: true,
    hasRoomTools: true,
    offersUnassign: false,
    listsAssetRepairs: false,
    labelText: ({ name }, action) =>
      action === 'activate' ? name : t('Cancel %name', 'housekeeping', { '%name': name }),
    overviewRow: cleaningRow,
  },
  ppm: {
    type: 'ppm',
    itemType: 'ppmWorkGroup',
    additionalFlags: ['miniWork', 'isRefresh'],
    guestsMayDecline: false,
    hasRoomTools: false,
    offersUnassign: true,
    listsAssetRepairs: true,
    labelText: ({ name }, action) =>
      `${action === 'activate' ? t('Activate:', 'housekeeping') : t('Deactivate:', 'housekeeping')} ${name}`,
    overviewRow: maintenanceRow,
  },
}

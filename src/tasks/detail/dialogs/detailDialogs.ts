/*
 * Opens the analytics dialog and the parking sheet for an item, and tells whether an item can be
 * parked at all. Both read the item again before they open, so that the member does not decide on
 * an old state.
 */
import { asItIsNow } from '@/common/sending/readAgain'
import { zubs } from '@/core/zubs/zubs'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { readItemAgain } from '../../item/readItemAgain'
import type { TaskRecord } from '../../item/taskRecord'
import { isFinished } from '../../list/row/rowFacts'
import AnalyticsDialog from './AnalyticsDialog.vue'
import ParkSheet from './ParkSheet.vue'

/** Resolves when the dialog has closed, whichever way. */
export async function includeInAnalyticsModal(item: TaskRecord): Promise<void> {
  await unlessDismissed(dialogs.open(AnalyticsDialog, { item: await asItIsNow(readItemAgain(item), item) }))
}

/**
 * An unknown zubID or one without parking states counts as an empty list, so the answer is false
 * and not an error.
 */
export const canParkRepair = (item: TaskRecord): boolean =>
  item.type === 'REPAIR' &&
  !isFinished(item) &&
  Object.keys(zubs.get()[item.zubID]?.repairParkingStates ?? {}).length > 0

/** Resolves when the sheet has closed, whichever way. */
export async function parkRepairModal(repair: TaskRecord): Promise<void> {
  await unlessDismissed(dialogs.open(ParkSheet, { repair: await asItIsNow(readItemAgain(repair), repair) }))
}

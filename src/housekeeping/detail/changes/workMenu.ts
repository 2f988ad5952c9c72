/*
 * Builds the menu of a work from pairs of a condition and an action. Rights, variant and the state
 * of the work are read when the menu is made and decide which pairs stay. The actions open a sheet
 * or a page, and whatever the member picks there goes to the `changes` passed in, which do the
 * writing.
 */
import { BedDouble, EyeOff, Tags, UserRoundMinus, UsersRound, Wine } from 'lucide'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { isFromPms, type LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { activeLabels } from '@/common/housekeeping/setup/setupState'
import {
  getAvailableHousekeepingStati,
  translateWorkUnitStatus,
} from '@/common/housekeeping/status/roomStatusTexts'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { chooseOne } from '@/ui/dialogs/sheets'
import { minibarPage } from '../../minibar/minibarPage'
import { fullUnitName } from '../../works/workFacts'
import type { WorkContext } from '../workContext'
import { labelIsSelected, movedOf } from '../workRules'
import LabelSheet from './LabelSheet.vue'
import PassOnSheet from './PassOnSheet.vue'
import type { WorkChanges } from './useWorkChanges'

/** The labels that the work settings offer, without those that the PMS or a reservation decides. */
function availableLabelsOf({ work, variant }: WorkContext): LabelRecord[] {
  // Two entries may offer the same label. That does no harm, as this list is only searched and
  // never shown.
  const offered = work.value.works.flatMap(({ workSettingLabels }) => workSettingLabels)
  // One of them may have been made since the set-up was read, which is then read again.
  for (const { labelID } of offered) qvFinishSetup.labelOf(work.value, labelID)
  // Goes through the labels of the set-up and not through `offered`, so a label offered twice is
  // listed once, in the order of the set-up. Reservation labels drop out only in a variant where
  // guests may decline.
  return activeLabels(qvFinishSetup.stateOf(work.value))
    .filter(({ ID }) => offered.some(({ labelID }) => labelID === ID))
    .filter(
      (label) => !isFromPms(label) && !(variant.guestsMayDecline && toFlag(label.options.isGreenOption)),
    )
}

/** The rarer things to do with a work, as far as the member may. */
export function workMenu(context: WorkContext, changes: WorkChanges, usesMinibar: boolean): MenuAction[] {
  const { variant, may } = context
  // The work as it is when the menu is made. The conditions below rest on it and do not follow a
  // later load.
  const work = context.work.value
  const isManager = context.isManager.value
  // Without the right to manage, the list stays empty, which also hides its entry below.
  const labels = may('manage') ? availableLabelsOf(context) : []

  async function editLabels(): Promise<void> {
    const sheet: DialogHandle<void> = dialogs.open(LabelSheet, {
      labels,
      // Reads the work anew at each call, so that a label switched while the sheet is open shows
      // its new state after a reload.
      isOn: (labelID: number) => labelIsSelected(context.work.value, labelID),
      switchLabel: changes.switchLabel,
    })
    await unlessDismissed(sheet)
  }

  async function selectPassOnUser(): Promise<void> {
    const sheet: DialogHandle<number> = dialogs.open(PassOnSheet, { work: movedOf(work) })
    const userID = await unlessDismissed(sheet)
    // Without a user ID nothing is sent.
    if (userID) await changes.passOnWork(userID)
  }

  async function changeRoomStatus(): Promise<void> {
    // Taken before the sheet opens and passed on with the choice, so that the change knows which
    // status the member chose against.
    const shown = work.workUnit.housekeepingStatus
    const status = await chooseOne({
      title: t('Change room status', 'housekeeping'),
      subtitle: fullUnitName(work),
      options: getAvailableHousekeepingStati(work).map((value) => ({
        value,
        label: translateWorkUnitStatus(value, work),
      })),
      selected: shown,
    })
    if (status) await changes.changeRoomStatus(status, shown)
  }

  const mayGiveAway = isManager || work.userID === user.get().ID
  // A `userID` of 0 means that nobody has the work: a manager may then still pass it on, but there
  // is nobody to unassign.
  const canUnassign = variant.offersUnassign && work.userID > 0 && mayGiveAway
  const offersRoomStates = variant.hasRoomTools && isManager && context.isToday.value

  // The order here is the order in the menu.
  const entries: [isOffered: boolean, action: MenuAction][] = [
    [labels.length > 0, { label: t('Edit labels', 'housekeeping'), icon: Tags, run: editLabels }],
    [mayGiveAway, { label: t('Pass on', 'housekeeping'), icon: UsersRound, run: selectPassOnUser }],
    [
      offersRoomStates,
      { label: t('Change room status', 'housekeeping'), icon: BedDouble, run: changeRoomStatus },
    ],
    [canUnassign, { label: t('Unassign', 'housekeeping'), icon: UserRoundMinus, run: changes.unassignWork }],
    [
      usesMinibar,
      { label: t('Minibar', 'housekeeping'), icon: Wine, run: () => router.push(minibarPage(work)) },
    ],
    [
      changes.isObserver.value,
      { label: t('Stop observing', 'housekeeping'), icon: EyeOff, run: () => changes.observe(false) },
    ],
  ]
  // An empty array adds nothing in `flatMap`, so entries that are not offered vanish without a
  // gap.
  return entries.flatMap(([isOffered, action]) => (isOffered ? action : []))
}

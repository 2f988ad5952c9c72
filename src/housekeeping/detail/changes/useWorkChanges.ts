import { ref, watch } from 'vue'
import type { HousekeepingStatus } from '@/common/housekeeping/status/statuses'
import { getUrlBaseForBasicSettingsType, getWorkDetailUrl } from '@/common/housekeeping/variant'
import { ifNoLonger } from '@/common/sending/ifGone'
import { ensureAsShown, readAgain } from '@/common/sending/readAgain'
import { missing, there, thereIf } from '@/core/errors/outcome'
import { leaveToList } from '@/core/navigation/leaveToList'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { inAddress } from '@/lib/dates/chosenDay'
import { fromName } from '@/shell/members/memberLookup'
import { toast } from '@/ui/toast/toast'
import { detailApi, type LabelAction, type WorkDetails } from '../detailApi'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { WorkContext } from '../workContext'
import { isWaiting, labelIsSelected, movedOf } from '../workRules'
import { useWorkWrite, type WriteOptions } from './useWorkWrite'

/** Who has what is passed on, and how far they have got with it. The room's other works may go on meanwhile. */
function stateOf(work: WorkGroupRecord): string {
  const { userID, workStatus } = movedOf(work)
  return `${userID} ${isWaiting(workStatus) ? '' : workStatus}`
}

/** Everything that a member changes about a work apart from its status. */
export function useWorkChanges(context: WorkContext) {
  const { details, work, variant, may, reload } = context
  const { write, isBusy } = useWorkWrite(context)
  const findOut = (isDone: (now: WorkDetails) => boolean) => async () =>
    thereIf(isDone(await detailApi.details(work.value.ID)))
  /** Who gives a work away may not be allowed to read it any more. */
  const findGiven = (isKept: (now: WorkDetails) => boolean) => () =>
    ifNoLonger(detailApi.details(work.value.ID).then(isKept))
  const isObserver = ref(false)
  watch(details, (loaded) => (isObserver.value = loaded.isObserver), { immediate: true })

  /** For a change that shows only at the top of the screen. */
  const writeAndConfirm = <Answer>(request: () => Promise<Answer>, options?: WriteOptions<Answer>) =>
    write(request, { ...options, confirm: () => toast.success(t('Saved', 'mobileApp')) })

  /** Whom a colleague has given the work meanwhile, or who has begun it, is shown before it is taken from them. */
  const ensureKnown = () =>
    ensureAsShown(readAgain(detailApi.details(work.value.ID)), {
      isSame: ({ work: now }) => stateOf(now) === stateOf(work.value),
      show: reload,
      reasonOf({ work: now }) {
        const { workStatus, statusChanges, userID } = movedOf(now)
        if (workStatus !== 'in_progress') return undefined
        const start = statusChanges.findLast(({ newStatus }) => newStatus === workStatus)
        return t('%name has started this work.', 'housekeeping', {
          '%name': fromName(start?.userID ?? userID),
        })
      },
    })

  const toList = () =>
    leaveToList(getUrlBaseForBasicSettingsType(variant.type), { day: inAddress(work.value.day) })

  async function switchLabel(labelID: number, action: LabelAction): Promise<void> {
    if (labelIsSelected(work.value, labelID) === (action === 'activate')) return
    await write(() => detailApi.switchWorkLabel(work.value.ID, labelID, action), {
      findOut: findOut(({ work: now }) => labelIsSelected(now, labelID) === (action === 'activate')),
    })
  }

  /** `shown` is what the member has chosen it in place of. A room that a colleague has closed meanwhile stays so. */
  const changeRoomStatus = (status: HousekeepingStatus, shown?: HousekeepingStatus) =>
    writeAndConfirm(() => detailApi.setRoomStatus(work.value, status), {
      catchUp: () =>
        ensureAsShown(readAgain(detailApi.details(work.value.ID)), {
          isSame: ({ work: now }) => now.workUnit.housekeepingStatus === shown,
          show: reload,
        }),
      // Whether it has made another work necessary is not told again.
      async findOut() {
        const { work: now } = await detailApi.details(work.value.ID)
        return now.workUnit.housekeepingStatus === status ? there(0) : missing
      },
      leave: (newID) => (newID ? router.push(getWorkDetailUrl(newID, variant.type)) : reload()),
    })

  return {
    isBusy,
    isObserver,
    switchLabel,
    changeRoomStatus,
    observe: (flag: boolean) =>
      writeAndConfirm(async () => (isObserver.value = await detailApi.observe(work.value.ID, flag)), {
        findOut: findOut((now) => now.isObserver === flag),
      }),
    toggleLabelforUnitstatus: (labelID: number, action: LabelAction) =>
      write(() => detailApi.switchReservationLabel(work.value.reservations[0]?.ID, labelID, action), {
        findOut: findOut((now) => !now[`${action}ableLabels`].some(({ ID }) => ID === labelID)),
      }),
    passOnWork: (userID: number) =>
      writeAndConfirm(() => detailApi.passOn(work.value.reassignToID || work.value.ID, userID), {
        catchUp: ensureKnown,
        findOut: findGiven(({ work: now }) => movedOf(now).userID !== userID),
        // Somebody else's work is not for everybody to see.
        ...(!may('readOther', 'manage', 'administrate') && { leave: toList }),
      }),
    unassignWork: () =>
      writeAndConfirm(() => detailApi.unassign(work.value.ID), {
        catchUp: ensureKnown,
        findOut: findGiven(({ work: now }) => now.userID > 0),
      }),
  }
}

export type WorkChanges = ReturnType<typeof useWorkChanges>

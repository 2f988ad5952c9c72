import { ref, watch } from 'vue'
import type { HousekeepingStatus } from '@/common/housekeeping/status/statuses'
import { getUrlBaseForBasicSettingsType, getWorkDetailUrl } from '@/common/housekeeping/variant'
import { RefusedError } from '@/core/http/answers'
import { leaveToList } from '@/core/navigation/leaveToList'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { inAddress } from '@/lib/dates/chosenDay'
import { toast } from '@/ui/toast/toast'
import { detailApi, type LabelAction } from '../detailApi'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { WorkContext } from '../workContext'
import { chainOf, labelIsSelected } from '../workRules'
import { useWorkWrite } from './useWorkWrite'

const holdersOf = (work: WorkGroupRecord): string =>
  chainOf(work)
    .map(({ userID }) => userID)
    .join()

/** Everything that a member changes about a work apart from its status. */
export function useWorkChanges({ details, work, variant, may, reload }: WorkContext) {
  const { write, isBusy } = useWorkWrite(reload)
  const isObserver = ref(false)
  watch(details, (loaded) => (isObserver.value = loaded.isObserver), { immediate: true })

  /** For a change that shows only at the top of the screen. */
  const writeAndConfirm = <Answer>(request: () => Promise<Answer>, leave?: (answer: Answer) => unknown) =>
    write(async () => {
      const answer = await request()
      toast.success(t('Saved', 'mobileApp'))
      return answer
    }, leave)

  /** Whom a colleague has given the work meanwhile is shown before it is taken from them. */
  async function giveAway(request: () => Promise<unknown>): Promise<unknown> {
    const { work: now } = await detailApi.details(work.value.ID)
    if (holdersOf(now) !== holdersOf(work.value)) throw new RefusedError({ success: false })
    return request()
  }

  async function switchLabel(labelID: number, action: LabelAction): Promise<void> {
    if (labelIsSelected(work.value, labelID) === (action === 'activate')) return
    await write(() => detailApi.switchWorkLabel(work.value.ID, labelID, action))
  }

  const changeRoomStatus = (status: HousekeepingStatus) =>
    writeAndConfirm(
      () => detailApi.setRoomStatus(work.value, status),
      (newWorkID) => (newWorkID ? router.push(getWorkDetailUrl(newWorkID, variant.type)) : reload()),
    )

  return {
    isBusy,
    isObserver,
    switchLabel,
    changeRoomStatus,
    observe: (flag: boolean) =>
      writeAndConfirm(async () => (isObserver.value = await detailApi.observe(work.value.ID, flag))),
    toggleLabelforUnitstatus: (labelID: number, action: LabelAction) =>
      write(() => detailApi.switchReservationLabel(work.value.reservations[0]?.ID, labelID, action)),
    passOnWork: (userID: number) =>
      writeAndConfirm(
        () => giveAway(() => detailApi.passOn(work.value.reassignToID || work.value.ID, userID)),
        // Somebody else's work is not for everybody to see.
        may('readOther', 'manage', 'administrate')
          ? undefined
          : () =>
              leaveToList(getUrlBaseForBasicSettingsType(variant.type), { day: inAddress(work.value.day) }),
      ),
    unassignWork: () => writeAndConfirm(() => giveAway(() => detailApi.unassign(work.value.ID))),
  }
}

export type WorkChanges = ReturnType<typeof useWorkChanges>

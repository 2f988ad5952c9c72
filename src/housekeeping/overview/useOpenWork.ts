/*
 * Opens the detail page of a work, whether the wish comes from a caller, from the bus or from the
 * address. All three ways lead to `openWork`, which looks the work up in the day's list and lets
 * `choose` ask when it is linked to others. The address way waits until the day has loaded,
 * because the links can only be found in that list.
 */
import { watch } from 'vue'
import { getWorkDetailUrl } from '@/common/housekeeping/variant'
import { router } from '@/core/navigation/router'
import { t, tKey } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { parseId } from '@/lib/wire'
import { typeOf } from '@/shell/items/itemRef'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { patchAddress } from '../binding/useDayAndZub'
import type { HousekeepingScreen } from '../binding/useHousekeepingScreen'
import type { WorkGroupRecord } from '../works/workRecords'
import type { WorkDayState } from './day/useWorkDay'

const ITEM_TYPES = { housekeeping: ['qvWork', 'qvWorkGroup'], ppm: ['ppmWork', 'ppmWorkGroup'] }

/** Opens a work of the day: by a tap, by the address, or from an activity. */
export function useOpenWork(screen: HousekeepingScreen, { workList, isLoading }: WorkDayState) {
  /** Asks which is meant when the work has another before or after it. */
  async function choose(work: WorkGroupRecord): Promise<number | undefined> {
    // The keys become the button IDs, and their order is that of the buttons. The work before is
    // found by the ID this work names, the one after by its pointing back to this work.
    const chain = {
      previousWork: workList.value.find(({ ID }) => ID === work.previousWorkID),
      work,
      followUpWork: workList.value.find(({ previousWorkID }) => previousWorkID === work.ID),
    }
    // A link that is not in the day's list, or whose routine is unknown, gets no button.
    const choices = Object.entries(chain).flatMap(([id, link]) => {
      const routine = screen.routines.value.find(({ ID }) => ID === link?.routineID)
      if (!link || !routine) return []
      const text = t('%type task', 'housekeeping', { '%type': tKey(routine.name, 'housekeeping') })
      return { id, text, workID: link.ID }
    })
    // Also true when no choice is left, so a work with an unknown routine and no links opens
    // without a question.
    if (choices.every(({ id }) => id === 'work')) return work.ID

    const answer = await unlessDismissed(
      confirmModal.open({
        headline: t('Select task type', 'housekeeping'),
        text: t('Which view do you want to open?', 'housekeeping'),
        buttons: [...choices, { id: 'cancel', text: t('Cancel', 'housekeeping') }],
      }),
    )
    // "cancel" is not among the choices, so it gives undefined, and `openWork` then stays where it
    // is.
    return choices.find(({ id }) => id === answer?.id)?.workID
  }

  async function openWork(workID: number): Promise<void> {
    const work = workList.value.find(({ ID }) => ID === workID)
    // A work that is not in the day's list is opened by its ID, without a question.
    const chosen = work ? await choose(work) : workID
    if (chosen) await router.push(getWorkDetailUrl(chosen, screen.type))
  }

  rootBus.on('openingActivity', (event, item) => {
    const workID = parseId(item.itemID)
    // Items of other types return before `preventDefault`, so the event is left as it was for
    // them.
    if (!workID || !ITEM_TYPES[screen.type].includes(typeOf(item))) return
    event.preventDefault()
    void openWork(workID)
  })

  // The parameter goes first, or the way back would open the work again.
  watch(
    () => !isLoading.value && parseId(screen.params.value.workid),
    async (workID) => {
      // The source is falsy while the day loads, and again once the parameter has been removed
      // below; both runs end here.
      if (!workID) return
      await patchAddress({ workid: undefined })
      await openWork(workID)
    },
    { flush: 'post' },
  )

  return openWork
}

/*
 * Turns the status actions of the shown item into steps and divides them between the bar and the
 * menu. The steps are computed from the view, the running action and the members already reminded;
 * placeSteps then decides what goes where. Each step keeps its action, so that the menu can hand
 * several of them to the picker at once.
 */
import { ListChecks } from 'lucide'
import { computed } from 'vue'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { placeSteps, type DetailStep } from '@/shell/detail/detailStep'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { lookOf, nextActionOf } from '../../actions/actionLooks'
import { runningAction } from '../../actions/statusAction'
import { offeredActions } from '../../item/offeredActions'
import type { TaskActionRecord } from '../../item/taskRecord'
import type { TasksDetailCtrl } from '../useTasksDetailCtrl'

interface StatusStep extends DetailStep {
  action: TaskActionRecord
}

/** The status actions as steps of the detail, the next one first. */
export function useDetailSteps(ctrl: TasksDetailCtrl, inDialog: boolean) {
  // Vue passes a computed its previous value. On the first run there is none, hence the empty
  // list.
  const steps = computed((before: StatusStep[] = []): StatusStep[] => {
    const item = ctrl.view
    if (!item) return []
    // Until the next ones have been read, they keep their place. Else what lies behind them would come under the finger.
    if (!item.actions) return before.map((step) => ({ ...step, disabled: true }))
    const { own, forAll } = offeredActions(item, user.get().ID)
    // Those for all come first here because the order is reversed below, which puts the member's
    // own in front.
    const actions = [...forAll, ...own]
      .filter(({ action }) => !inDialog || action !== 'dispatchWithChanges')
      .filter(({ action, userID }) => action !== 'remind' || !ctrl.reminded.has(userID))
    // The member's own actions have the first say; only if none of them is next are all the
    // remaining ones considered.
    const next = nextActionOf(own) ?? nextActionOf(actions)
    // With A and B for all, C and D as own and C as next, the others are A, B, D and the steps
    // become C, D, B, A. The filter has made a new list, so reversing it changes nothing else.
    const others = actions.filter((action) => action !== next).reverse()
    const running = runningAction(item)
    return [next, ...others].flatMap((action) => {
      if (!action) return []
      const isRunning = running === action.action
      const run = () => ctrl.changeStatus(action)
      // While one action runs, the steps of the other ones are locked; the running one shows as
      // busy instead.
      const disabled = running !== undefined && !isRunning
      return {
        label: action.text,
        ...lookOf(action),
        isNext: action === next,
        busy: isRunning,
        disabled,
        run,
        action,
      }
    })
  })
  const placed = computed(() => placeSteps(steps.value))

  return {
    inBar: computed(() => placed.value.inBar),

    /** A single further action goes by its name, several by the picker. */
    inMenu: computed((): MenuAction[] => {
      const further = placed.value.inMenu
      // None or one is returned as it is, without a detour through the picker.
      if (further.length < 2) return further
      const run = () => ctrl.openChangeStatusListpicker(further.map(({ action }) => action))
      return [{ label: t('Change status', 'tasks'), icon: ListChecks, run }]
    }),
  }
}

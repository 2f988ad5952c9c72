/*
 * Builds the menu of an item's detail from the item's rights, its kind and the place it is shown
 * in. The rows are computed from the controller's current view, so they follow a reload; parking
 * and deletion run through useItemAction, and the rows shared with other kinds of items come from
 * useItemMenu. Status changes are handled elsewhere.
 */
import { ChartColumn, CirclePause, Pencil, Trash2 } from 'lucide'
import { computed } from 'vue'
import { ifNoLonger } from '@/common/sending/ifGone'
import { useItemAction } from '@/common/item/useItemAction'
import { useItemMenu } from '@/common/item/useItemMenu'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { alert } from '@/shell/screen/alert'
import { routeExists } from '@/shell/screen/routeExists'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { askWhichToDelete } from '../../item/askWhichRepeats'
import type { TaskView } from '../../item/extendInfos'
import { kindWordOf } from '../../item/kinds'
import { keyOf } from '../../item/taskRecord'
import { tasksApi } from '../../item/tasksApi'
import { openPdfDialog } from '../../pdf/openPdfDialog'
import { canParkRepair, parkRepairModal } from '../dialogs/detailDialogs'
import { isInvolved } from '../itemFacts'
import type { TasksDetailCtrl } from '../useTasksDetailCtrl'
import { editRoute } from './editItem'

const tellOfFailedDeletion = () =>
  void alert(
    t(
      'Sorry, something went wrong. Please check your internet connection and try again later. For further questions, please contact the support team.',
      'mobileApp',
    ),
  )

/** What can be done with the item besides changing its status. A detail in a dialog offers no way to a form. */
export function useDetailMenu(ctrl: TasksDetailCtrl, inDialog: boolean) {
  // The item is read again after parking, so that the detail shows its new state.
  const parking = useItemAction({ send: parkRepairModal, after: () => void ctrl.reloadItem() })
  const deletion = useItemAction(
    {
      // The answer to this question is what tells the deletion of one repeat from that of several.
      ask: (item: TaskView) => askWhichToDelete(item, ctrl.kind.deleteQuestion),
      send: tasksApi.delete,
      findOut: (item) => ifNoLonger(tasksApi.isThere(item)),
      // The detail is not the only place that may show the item, so its removal is announced on
      // the bus.
      after: (item) => rootBus.emit('itemRemoved', item),
      leave: ctrl.closeDetails,
    },
    tellOfFailedDeletion,
  )

  // Type, zubID and checklist are handed to the dialog by themselves; the rest of the item only
  // serves to work out its key.
  function print({ type, zubID, checklist, ...item }: TaskView): Promise<void> {
    // Both are needed: a kind whose list is at exactly /tasks, and the right to reports for the
    // item's own zubID.
    const canScheduleReport = ctrl.kind.listPath === '/tasks' && rights.hasAccess(zubID, 'tasks', 'report')
    const filters = { ...keyOf(item) }
    return openPdfDialog({ type, zubID, checklist, filters, canScheduleReport, isDetailView: true })
  }

  const itemMenu = useItemMenu({
    // A function, since the controller's item can be missing at first and be replaced later. A
    // plain value would stay at what it was during setup.
    item: () => ctrl.item,
    itemType: () => (ctrl.item ? kindWordOf(ctrl.item) : ''),
    isInvolved: (item) => isInvolved(item, user.get().ID),
    // A missing rights object or a missing right counts as not allowed.
    mayMute: (item) => item.rights?.ignore === true,
    observe: tasksApi.observe,
    reload: ctrl.reloadItem,
    // Does nothing as long as there is no view.
    print: () => ctrl.view && print(ctrl.view),
    announced: (item) => ({
      ...item,
      recipientCount: item.recipients.length,
      commentCount: ctrl.commentApi?.commentCount,
    }),
  })

  // A row whose condition fails is left in the list as a falsy value. The computed menu turns each
  // of those into an empty list, which flatMap drops.
  function rowsOf(item: TaskView) {
    const mayEdit = item.rights?.edit
    // The address is built without a mode, since which repeats are meant is asked only when the
    // member chooses to edit.
    const hasForm = !inDialog && routeExists(editRoute(item, ctrl.kind.tool))
    return [
      mayEdit && hasForm && { label: t('Edit', 'tasks'), icon: Pencil, run: ctrl.edit },
      canParkRepair(item) && {
        label: t('Park repair', 'home'),
        icon: CirclePause,
        run: () => parking.run(item),
      },
      ...itemMenu.rows.value,
      mayEdit &&
        !ctrl.kind.another &&
        user.hasProduct('analytics', item.zubID) && {
          label: t('Include in analytics', 'tasks'),
          icon: ChartColumn,
          run: ctrl.openIncludeInAnalyticsModal,
        },
      item.rights?.delete && {
        label: t('Delete', 'tasks'),
        icon: Trash2,
        danger: true,
        // Runs for the item the row was built from, not for whatever the controller holds later.
        run: () => deletion.run(item),
      },
    ]
  }

  return {
    menu: computed((): MenuAction[] => (ctrl.view ? rowsOf(ctrl.view).flatMap((row) => row || []) : [])),
    ignoring: itemMenu.ignoring,
  }
}

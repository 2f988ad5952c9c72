import {
  Bell,
  BellOff,
  BellPlus,
  ChartColumn,
  CirclePause,
  Flag,
  Megaphone,
  Pencil,
  Printer,
  Trash2,
} from 'lucide'
import { computed, reactive } from 'vue'
import { announcements } from '@/common/announcements/announcements'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { moderationReportModal } from '@/common/moderation/moderationModals'
import { useAction } from '@/core/errors/useAction'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { routeExists } from '@/shell/screen/routeExists'
import { useMemorize } from '@/shell/watchList/useMemorize'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { toast } from '@/ui/toast/toast'
import type { TaskView } from '../../item/extendInfos'
import { kindWordOf } from '../../item/kinds'
import { keyOf, type TaskRecord } from '../../item/taskRecord'
import { tasksApi } from '../../item/tasksApi'
import { openPdfDialog } from '../../pdf/openPdfDialog'
import { canParkRepair, parkRepairModal } from '../dialogs/detailDialogs'
import { isInvolved } from '../itemFacts'
import type { TasksDetailCtrl } from '../useTasksDetailCtrl'
import { deleteModal } from './deleteItem'
import { editRoute } from './editItem'

/** What can be done with the item besides changing its status. A detail in a dialog offers no way to a form. */
export function useDetailMenu(ctrl: TasksDetailCtrl, inDialog: boolean) {
  const memorize = useMemorize(
    () => (ctrl.item ? kindWordOf(ctrl.item) : ''),
    () => ctrl.item,
  )
  const ignoring = computed(() => reactive(ignoreFeature.init(ctrl.item?.roles)))
  const { run } = useAction((operation: () => Promise<unknown>) => operation())
  const thenReload = (operation: () => Promise<unknown>) => () => run(() => operation().then(ctrl.reloadItem))
  /** For changes that cannot be seen on the screen: a message confirms them. */
  const thenConfirm = (operation: Promise<unknown>) =>
    operation.then((isDone) => isDone !== false && toast.success(t('Saved', 'mobileApp')))

  async function remove(item: TaskRecord): Promise<void> {
    if (!(await deleteModal(item, ctrl.kind.deleteQuestion))) return
    ctrl.closeDetails()
    rootBus.emit('itemRemoved', item)
  }

  function notificationRow(item: TaskRecord): MenuAction | undefined {
    const change = (how: 'ignore' | 'unignore') => () =>
      run(() => thenConfirm(ignoreFeature[how](ignoring.value, ctrl.kind.ignoreType, item)))
    if (ignoring.value.isIgnorer)
      return { label: t('Turn on notifications', 'tasks'), icon: Bell, run: change('unignore') }
    if (!isInvolved(item, user.get().ID))
      return {
        label: t('Observe', 'tasks'),
        icon: BellPlus,
        run: thenReload(() => thenConfirm(tasksApi.observe(item))),
      }
    if (!item.rights?.ignore) return undefined
    return { label: t('Turn off notifications', 'tasks'), icon: BellOff, run: change('ignore') }
  }

  function print({ type, zubID, checklist, ...item }: TaskView): Promise<void> {
    const canScheduleReport = ctrl.kind.listPath === '/tasks' && rights.hasAccess(zubID, 'tasks', 'report')
    const filters = { ...keyOf(item) }
    return openPdfDialog({ type, zubID, checklist, filters, canScheduleReport, isDetailView: true })
  }

  async function announce(item: TaskRecord): Promise<void> {
    const counts = { recipientCount: item.recipients.length, commentCount: ctrl.commentApi?.commentCount }
    if (await announcements.announceItem({ ...item, ...counts })) toast.success(t('Saved', 'mobileApp'))
  }

  function rowsOf(item: TaskView) {
    const mayEdit = item.rights?.edit
    const hasForm = !inDialog && routeExists(editRoute(item, ctrl.kind.tool))
    return [
      mayEdit && hasForm && { label: t('Edit', 'tasks'), icon: Pencil, run: ctrl.edit },
      canParkRepair(item) && {
        label: t('Park repair', 'home'),
        icon: CirclePause,
        run: thenReload(() => parkRepairModal(item)),
      },
      ...memorize.actions.value,
      notificationRow(item),
      { label: t('Print as PDF', 'pdf'), icon: Printer, run: () => print(item) },
      mayEdit &&
        !ctrl.kind.another &&
        user.hasProduct('analytics', item.zubID) && {
          label: t('Include in analytics', 'tasks'),
          icon: ChartColumn,
          run: ctrl.openIncludeInAnalyticsModal,
        },
      announcements.canAnnounce(item) && {
        label: t('Show on home page', 'home'),
        icon: Megaphone,
        run: () => run(() => announce(item)),
      },
      item.createrID !== user.get().ID && {
        label: t('Report content', 'comments'),
        icon: Flag,
        run: () => moderationReportModal.open({ entity: { entity: item.type, entityMapping: keyOf(item) } }),
      },
      item.rights?.delete && {
        label: t('Delete', 'tasks'),
        icon: Trash2,
        danger: true,
        run: () => run(() => remove(item)),
      },
    ]
  }

  return {
    menu: computed((): MenuAction[] => (ctrl.view ? rowsOf(ctrl.view).flatMap((row) => row || []) : [])),
    ignoring,
  }
}

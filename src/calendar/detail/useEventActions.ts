import {
  Bell,
  BellOff,
  BellPlus,
  Check,
  CircleHelp,
  Flag,
  Megaphone,
  Pencil,
  Printer,
  Trash2,
  X,
} from 'lucide'
import { computed } from 'vue'
import { announcements } from '@/common/announcements/announcements'
import { moderationReportModal } from '@/common/moderation/moderationModals'
import { openItemPdf } from '@/common/pdf/openItemPdf'
import { useAction } from '@/core/errors/useAction'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { DetailStep } from '@/shell/detail/detailStep'
import { userIsInRecipients } from '@/tasks/item/involvement'
import { keyOf } from '@/tasks/item/taskRecord'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { toast } from '@/ui/toast/toast'
import type { EventRecord } from '../event/eventRecord'
import { offeredAnswers } from '../event/participation'
import type { EventDetailCtrl } from './useEventDetailCtrl'

const ICONS = { accept: Check, maybe: CircleHelp, deny: X }

function isInvolved({ createrID, recipients, roles }: EventRecord): boolean {
  const ownID = user.get().ID
  return (
    ownID in roles || createrID === ownID || !recipients || recipients.all || userIsInRecipients(recipients)
  )
}

/** What can be done with an appointment: the answers to an invitation for its bar, the rest for the header's menu. */
export function useEventActions(ctrl: EventDetailCtrl) {
  const announce = useAction(async (event: EventRecord) => {
    const commentCount = ctrl.commentApi?.commentCount
    const item = { ...event, itemType: 'calendarEvent', ID: event.taskID, commentCount }
    if (await announcements.announceItem(item)) toast.success(t('Saved', 'mobileApp'))
  })

  const steps = computed((): DetailStep[] => {
    const answers = ctrl.event ? offeredAnswers(ctrl.event, user.get().ID) : []
    return answers.map(({ action, label }) => ({
      label,
      icon: ICONS[action],
      isNext: action === 'accept',
      busy: ctrl.answer.isBusy,
      run: () => ctrl.answer.run(action),
    }))
  })

  function notificationRow(event: EventRecord): MenuAction {
    if (ctrl.ignoring.isIgnorer)
      return {
        label: t('Turn on notifications', 'tasks'),
        icon: Bell,
        run: () => ctrl.ignore.run('unignore'),
      }
    return isInvolved(event)
      ? { label: t('Turn off notifications', 'tasks'), icon: BellOff, run: () => ctrl.ignore.run('ignore') }
      : { label: t('Observe', 'tasks'), icon: BellPlus, run: () => ctrl.observe.run() }
  }

  const menu = computed(() => {
    const { event } = ctrl
    return (
      event && [
        event.rights.edit && { label: t('Edit', 'tasks'), icon: Pencil, run: () => ctrl.edit(event) },
        ...ctrl.memorizeActions,
        notificationRow(event),
        { label: t('Print as PDF', 'pdf'), icon: Printer, run: () => openItemPdf('calendar', event) },
        announcements.canAnnounce(event) && {
          label: t('Show on home page', 'home'),
          icon: Megaphone,
          run: () => announce.run(event),
        },
        event.createrID !== user.get().ID && {
          label: t('Report content', 'comments'),
          icon: Flag,
          run: () =>
            moderationReportModal.open({ entity: { entity: event.type, entityMapping: keyOf(event) } }),
        },
        event.rights.delete && {
          label: t('Delete', 'tasks'),
          icon: Trash2,
          danger: true,
          run: () => ctrl.deleteEvent.run(event),
        },
      ]
    )
  })

  return { steps, menu }
}

/*
 * Turns the appointment held by the detail controller into what the member can press: the answers
 * to an invitation, and a menu of editing, the rows common to items, and deleting. Answering,
 * editing and deleting are left to the controller. Steps and menu are computed from its event, so
 * they follow each reload and offer nothing until there is one.
 */
import { Check, CircleHelp, Pencil, Trash2, X } from 'lucide'
import { computed } from 'vue'
import { useItemMenu } from '@/common/item/useItemMenu'
import { openItemPdf } from '@/common/pdf/openItemPdf'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { DetailStep } from '@/shell/detail/detailStep'
import { userIsInRecipients } from '@/tasks/item/involvement'
import { tasksApi } from '@/tasks/item/tasksApi'
import type { EventRecord } from '../event/eventRecord'
import { offeredAnswers } from '../event/participation'
import type { EventDetailCtrl } from './useEventDetailCtrl'

const ICONS = { accept: Check, maybe: CircleHelp, deny: X }

function isInvolved({ createrID, recipients, roles }: EventRecord): boolean {
  const ownID = user.get().ID
  // The keys of `roles` are member IDs. An appointment without recipients concerns everybody.
  return (
    ownID in roles || createrID === ownID || !recipients || recipients.all || userIsInRecipients(recipients)
  )
}

/** What can be done with an appointment: the answers to an invitation for its bar, the rest for the header's menu. */
export function useEventActions(ctrl: EventDetailCtrl) {
  const itemMenu = useItemMenu({
    item: () => ctrl.event,
    itemType: 'calendarEntry',
    isInvolved,
    observe: tasksApi.observe,
    reload: ctrl.load.reload,
    print: (event) => openItemPdf('calendar', event),
    // The type must come after the spread, because the event brings its own `itemType`, which is a
    // different word.
    announced: (event) => ({
      ...event,
      itemType: 'calendarEvent',
      commentCount: ctrl.commentApi?.commentCount,
    }),
  })

  const steps = computed((): DetailStep[] => {
    const answers = ctrl.event ? offeredAnswers(ctrl.event, user.get().ID) : []
    return answers.map(({ action, label }) => ({
      label,
      icon: ICONS[action],
      isNext: action === 'accept',
      busy: ctrl.answer.isBusy,
      // All answers share one action, so while one is being sent each of them shows as busy.
      run: () => ctrl.answer.run(action),
    }))
  })

  const menu = computed(() => {
    const { event } = ctrl
    // A missing right leaves a false value in the list instead of a row, so whoever draws the menu
    // has to skip those.
    return (
      event && [
        event.rights.edit && { label: t('Edit', 'tasks'), icon: Pencil, run: () => ctrl.edit(event) },
        ...itemMenu.rows.value,
        event.rights.delete && {
          label: t('Delete', 'tasks'),
          icon: Trash2,
          danger: true,
          run: () => ctrl.deleteEvent.run(event),
        },
      ]
    )
  })

  return { ...itemMenu, steps, menu }
}

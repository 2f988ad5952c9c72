import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { TaskActionRecord, TaskRecord } from '../item/taskRecord'

/** Names the item: on a slow line, the member may be elsewhere by then. */
export const confirmIncompleteChecklist = ({ title }: TaskRecord): Promise<boolean> =>
  askToConfirm({
    headline: `${t('Incomplete checklist', 'tasks')}: ${title}`,
    text: t('The checklist is not completed. Some checkpoints will be marked as not done.', 'tasks'),
    confirm: t('Continue', 'tasks'),
    cancel: t('Cancel', 'tasks'),
    danger: true,
  })

/** A recipient who discards a shared item takes it away from the others too. */
export const discardsForAll = (item: TaskRecord, { action }: TaskActionRecord, memberID: number): boolean =>
  action === 'discard' &&
  item.options.finishType !== 'all' &&
  item.createrID !== memberID &&
  item.totalRecipients !== 1

export const confirmDiscardForAll = (): Promise<boolean> =>
  askToConfirm({
    headline: t('Discard', 'tasks'),
    text: t('You are about to discard the task for all recipients. Do you want to proceed?', 'tasks'),
    confirm: t('Discard for all', 'tasks'),
    cancel: t('Cancel', 'tasks'),
    danger: true,
  })

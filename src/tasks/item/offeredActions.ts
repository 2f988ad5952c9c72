import type { TaskActionRecord, TaskRecord } from './taskRecord'

type Offering = Pick<TaskRecord, 'actions' | 'totalRecipients'>

export const getUserActions = (
  { actions }: Pick<Offering, 'actions'>,
  memberID: number,
): TaskActionRecord[] => actions?.elements[memberID] ?? []

export const getGlobalActions = ({ actions }: Pick<Offering, 'actions'>): TaskActionRecord[] =>
  actions?.elements.global ?? []

export const isOffered = (
  { actions }: Pick<Offering, 'actions'>,
  { action, userID }: TaskActionRecord,
): boolean => actions?.elements[userID ?? 'global']?.some((one) => one.action === action) ?? false

/** The buttons that the item's actions make for this member. */
export function actionButtonVisibility(item: Offering, memberID: number) {
  const actionButtons = getUserActions(item, memberID)
  // For the only recipient, an action for all and their own are the same thing.
  const isDouble = ({ action }: TaskActionRecord) =>
    item.totalRecipients === 1 && actionButtons.some((own) => own.action === action)
  const globalActionButtons = getGlobalActions(item).filter((action) => !isDouble(action))

  const offered = Object.values({ ...item.actions?.elements, global: globalActionButtons }).flat()
  const reminders = offered.filter(({ action }) => action === 'remind')
  return {
    actionButtons,
    globalActionButtons,
    showRemindAllButton: reminders.length > 1,
  }
}

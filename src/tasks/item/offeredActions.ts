import { tn } from '@/i18n/lang'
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

/**
 * The member's own actions, and those for all. Among recipients who share one state, the same action is one thing. Where each has their
 * own, what is for all says so, also once it has come in the place of the member's own. Only distributing is one thing even then.
 */
export function offeredActions(item: Offering & Pick<TaskRecord, 'options'>, memberID: number) {
  const { actionButtons: own, globalActionButtons } = actionButtonVisibility(item, memberID)
  const { options, totalRecipients: count } = item
  const isOneOfMany = options.finishType === 'all' && count > 1
  // A narrow button breaks before the bracket, not within.
  const whom = tn('%count recipient', '%count recipients', count, 'home', { '%count': count }).replaceAll(
    ' ',
    '\u00a0',
  )
  const withWhom = (action: TaskActionRecord) =>
    action.action.startsWith('dispatch') ? action : { ...action, text: `${action.text} (${whom})` }
  const forAll = isOneOfMany
    ? globalActionButtons.map(withWhom)
    : globalActionButtons.filter(({ action }) => !own.some((mine) => mine.action === action))
  return { own, forAll }
}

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

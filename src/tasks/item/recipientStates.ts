import type { TaskRecipient, TaskRecord } from './taskRecord'

const isActive = ({ stateString }: TaskRecipient) => stateString !== 'inactive'

/**
 * The bar that is split by states is left out while all recipients are in the same one: the item's state says as much.
 */
function mixedDistribution({ stateDistribution, totalRecipients }: TaskRecord) {
  const counts = Object.values(stateDistribution ?? {})
  const sum = counts.reduce((total, count) => total + count, 0)
  return sum <= 1 || counts.includes(totalRecipients || sum) ? undefined : stateDistribution
}

/** What the history tells about the recipients, and their order for the member who looks at them. */
export function recipientStates(item: TaskRecord, memberID: number) {
  const { history = [] } = item
  const changesOf = ({ recipientID }: TaskRecipient) =>
    history.filter(({ userID, createrID }) => userID === recipientID || createrID === recipientID)

  const rank = (recipient: TaskRecipient) => {
    if (isActive(recipient) && recipient.recipientID === memberID) return 0
    return (isActive(recipient) ? 1 : 3) + (recipient.result ? 0 : 1)
  }
  const recipients = item.recipients
    .map((recipient) => ({
      ...recipient,
      result: changesOf(recipient).findLast(({ result }) => result)?.result ?? recipient.result,
    }))
    .sort((a, b) => rank(a) - rank(b))

  return {
    recipients,
    stateDistribution: mixedDistribution(item),
    /** The active recipient whose state is the newest. */
    mainRecipient: recipients.filter(isActive).sort((a, b) => b.since - a.since)[0],
  }
}

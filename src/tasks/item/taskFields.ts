/** The plain fields of a `TaskRecord`, by what the wire's values are settled to. */
export const NUMBER_FIELDS = [
  ...['taskID', 'dayID', 'eventID', 'taskGroupID', 'zubID', 'createrID', 'templateID'],
  ...['createTime', 'deadline', 'startTime', 'previousReadTime'],
  ...['categoryID', 'locationID', 'poolID', 'attachementPoolID', 'dataTypeID', 'customFieldPoolID'],
  ...['totalRecipients', 'completeEarlyStep', 'completeSubsequentlyStep'],
] as const

export const FLAG_FIELDS = [
  ...['isTemplate', 'isDraft', 'hasDefaultTemplate', 'includeInAnalytics', 'showResults'],
  ...['completeEarly', 'completeSubsequently'],
] as const

/** `text` is markup. `category` and `location` are names for display; the two extras hold the free texts. */
export const TEXT_FIELDS = [
  ...['type', 'title', 'text', 'stateString', 'secondaryState', 'priority', 'ticket'],
  ...['category', 'catExtra', 'location', 'locExtra', 'completeEarlyType', 'completeSubsequentlyType'],
] as const

export type NumberField = (typeof NUMBER_FIELDS)[number]
export type FlagField = (typeof FLAG_FIELDS)[number]
export type TextField = (typeof TEXT_FIELDS)[number]

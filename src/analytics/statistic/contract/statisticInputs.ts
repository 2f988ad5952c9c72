/**
 * What a host asks of a statistic module. Every module gets the whole record and reads what concerns it. Periods are
 * "DD.MM.YYYY" texts, and a flag left out says nothing.
 */
export interface StatisticInputs {
  /** "REPAIR" or "GUEST" in any case, or the key of a task tool. */
  tmType?: string
  /** The zub whose items are counted; the current one unless given. */
  zubId?: number
  startDate?: string
  endDate?: string
  /** The period and zub to compare with. */
  startDateCompare?: string
  endDateCompare?: string
  zubIdCompare?: number
  /** Sent as `includeDoneInTimespan`. */
  includeDone?: boolean
  showLabels?: boolean

  /** What is counted by: "location", "type" or the key of a tool's tree; for housekeeping "work" or "workUnit". */
  type?: string
  /** "day", "week", "month", "year" or "auto" for a line over time. */
  groupBy?: string
  /** "created" or "done" for that series alone. */
  mode?: string
  diagramType?: string
  sumDiagType?: string
  maxEntries?: number
  routineType?: string
  splitOccupiedVacant?: boolean
  splitDirtyPickup?: boolean
  hideOverview?: boolean
  hideTimeTable?: boolean
  hideDone?: boolean
  hideInDispatch?: boolean
}

/** The props of every statistic module. Without a height it takes the one that suits it. */
export interface StatisticProps {
  inputs: StatisticInputs
  height?: number
}

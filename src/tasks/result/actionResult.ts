import type { Outcome } from '@/core/errors/outcome'
import type { TaskActionRecord, TaskRecord } from '../item/taskRecord'
import type { FieldValue } from '../item/tasksApi'

export interface ActionResult {
  /** Markup. */
  text?: string
  ticket?: string | null
  additionalFields?: FieldValue[]
}

/** For a sheet that sends the result by itself, and so keeps it until it has arrived. */
export interface ResultWrite {
  send: (result: ActionResult) => Promise<TaskRecord>
  /** After a lost answer, for the result that was `sent`. */
  findOut: (sent: ActionResult) => Promise<Outcome<TaskRecord>>
  isStep: boolean
  after: (now: TaskRecord) => unknown
}

/** Asks the member for what an action needs. Gives it if it is still to be sent. */
export type AskForResult = (
  item: TaskRecord,
  action: TaskActionRecord,
  write: ResultWrite,
) => Promise<ActionResult | undefined>

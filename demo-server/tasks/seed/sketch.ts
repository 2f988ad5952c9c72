import type { TaskOptions, TaskRepeat } from '@/tasks/item/taskRecord'
import type { SampleName } from '../../checklists/samples'
import { HOUR, now } from '../../clock'
import type { Motif } from '../../files/pictures'
import { ZUB } from '../../hotel/ids'
import { roomID } from '../../reference/locations'
import { audience, type DemoTask, type NewTask } from '../task'
import type { ActionName } from '../workflow'

/** An item of the seed: what it says, and what has been done about it. */
export interface Sketch
  extends Omit<Partial<NewTask>, 'options' | 'title' | 'createrID'>, Pick<NewTask, 'title' | 'createrID'> {
  options?: Partial<TaskOptions>
  deeds?: [action: ActionName, actorID: number, result?: string][]
  checklist?: SampleName
  photos?: [title: string, motif: Motif][]
  parking?: DemoTask['parking']
  /** Of the fields that its type's data type has. */
  customValues?: object[]
}

export const hoursAgo = (hours: number): number => now() - Math.round(hours * HOUR)

/** On a quarter of an hour. */
export const inHours = (hours: number): number => Math.ceil(hoursAgo(-hours) / 900) * 900

export function onDay(daysFromToday: number, hour: number, minute = 0): number {
  const date = new Date()
  date.setDate(date.getDate() + daysFromToday)
  return date.setHours(hour, minute, 0, 0) / 1000
}

export const room = (number: number) => roomID(ZUB.city, number)
export const members = (...IDs: number[]) => audience(IDs)
export const groups = (...IDs: number[]) => audience([], IDs)

export const every = (type: TaskRepeat['type']): TaskRepeat => ({
  type,
  rate: 1,
  end: 0,
  isAllDay: false,
  dayOfWeek: [],
})

import { isRecord } from '@/lib/wire'
import { write } from './mergeChanges'

/** What each field says, as a text by which it can be compared. None for what has no value. */
export type Written = Map<string, string | undefined>

export const writtenOf = (contents: object): Written =>
  new Map(Object.entries(contents).map(([name, value]) => [name, write(value)]))

/** What a form says now, as plain data. */
export const copyOf = (contents: object): object => JSON.parse(JSON.stringify(contents)) as object

/** Whether a form says what it did `before`. */
export const saysSame = (contents: object, before?: object): boolean =>
  isRecord(before) && Object.entries(contents).every(([name, value]) => write(value) === write(before[name]))

/** An empty list, or one of switches that are all off. */
export const isEmptyList = (value: unknown): boolean => Array.isArray(value) && !value.some(Boolean)

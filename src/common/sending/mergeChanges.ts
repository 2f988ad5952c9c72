import { recordOf } from '@/lib/collections/recordOf'
import { isRecord } from '@/lib/wire'

/** A member or a group. Their records grow as they load, so only the ID is compared. */
const isPerson = (value: unknown): value is { ID: number } =>
  typeof value === 'object' && value !== null && ('homezubID' in value || 'isPublic' in value)

const writePerson = (person: { ID: number }) => [person.ID, 'homezubID' in person]

/** A value as a text, by which it can be compared. The server may give people and the parts of a record in another order. */
export const write = (value: unknown) =>
  JSON.stringify(value, (_key, inner: unknown) => {
    if (isPerson(inner)) return writePerson(inner)
    if (Array.isArray(inner) && inner.length && inner.every(isPerson)) return inner.map(writePerson).sort()
    return isRecord(inner) ? recordOf(Object.keys(inner).sort(), (name) => inner[name]) : inner
  })

/** None for what has no value. */
type Written = string | undefined
export const read = (text: Written): unknown => (text === undefined ? undefined : JSON.parse(text))

/** By what an entry of a list is known. None for flags, which count by their place, as those of the weekdays do. */
function keyOf(entry: unknown): string | undefined {
  if (typeof entry === 'boolean') return undefined
  if (!isRecord(entry) || isPerson(entry)) return write(entry)
  const name = 'value' in entry ? entry.name : entry.text
  if (typeof name !== 'string') return undefined
  return entry.ID ? write(entry.ID) : name
}

/** What a value consists of, if one part of it can be changed without the others. */
function partsOf(value: unknown): ReadonlyMap<string | undefined, unknown> | undefined {
  if (isRecord(value) && !isPerson(value)) return new Map(Object.entries(value))
  const parts = Array.isArray(value) && new Map(value.map((entry: unknown) => [keyOf(entry), entry]))
  return parts && !parts.has(undefined) ? parts : undefined
}

/** Paragraphs, the points of a list, and the rows of a table. */
export const piecesOf = (html: string) => html.split(/(?<=<\/(?:p|h\d|li|tr)>)/)

/** The pieces of a text that take the place of others, from `start` to `end`. */
function changeIn(pieces: string[], before: string[]) {
  let [start, end] = [0, 0]
  while (start < before.length && pieces[start] === before[start]) start++
  while (end < Math.min(before.length, pieces.length) - start && pieces.at(-1 - end) === before.at(-1 - end))
    end++
  return { start, end: before.length - end, pieces: pieces.slice(start, pieces.length - end) }
}

/** Is called where the member's change takes the place of others', with what these have `removed` from a text. */
type OnLoss = (removed?: string) => unknown

/** Keeps both changes where they are in different places of the text. Where they overlap, `mine` stands. */
function mergeTexts(mine: string, before: string, now: string, onLoss?: OnLoss): string {
  const former = piecesOf(before)
  const theirs = changeIn(piecesOf(now), former)
  const changes = [theirs, changeIn(piecesOf(mine), former)]
  const [first, second] = changes.sort((a, b) => a.start - b.start || a.end - b.end)
  if (!first || !second) return mine
  if (first.end > second.start) {
    onLoss?.(theirs.pieces.length ? undefined : former.slice(theirs.start, theirs.end).join(''))
    return mine
  }
  const between = former.slice(first.end, second.start)
  const parts = [former.slice(0, first.start), first.pieces, between, second.pieces, former.slice(second.end)]
  return parts.flat().join('')
}

/**
 * The member's changes to what there was `before`, applied to what others have made of it by `now`. In a record, and in a list of
 * people, words or fields, each part counts for itself. What both have changed is as the member has it. `before` may have been
 * written as a text in between.
 */
export function mergeChanges<Value>(mine: Value, before: unknown, now: Value, onLoss?: OnLoss): Value
export function mergeChanges(mine: unknown, before: unknown, now: unknown, onLoss?: OnLoss): unknown {
  if (write(now) === write(before)) return mine
  if (write(mine) === write(before) || write(mine) === write(now)) return now
  if (typeof mine === 'string' && typeof before === 'string' && typeof now === 'string')
    return mergeTexts(mine, before, now, onLoss)
  const [own, former, present] = [partsOf(mine), partsOf(before), partsOf(now)]
  if (!own || !former || !present) {
    onLoss?.()
    return mine
  }
  const merged = [...new Set([...present.keys(), ...own.keys()])]
    .map((key) => [key, mergeChanges(own.get(key), former.get(key), present.get(key), onLoss)] as const)
    .filter(([, part]) => part !== undefined)
  const whole: unknown = Array.isArray(mine) ? merged.map(([, part]) => part) : Object.fromEntries(merged)
  return whole
}

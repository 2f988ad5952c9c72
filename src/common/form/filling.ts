import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { toast } from '@/ui/toast/toast'
import { mergeChanges, read, write } from '../sending/mergeChanges'
import { isEmptyList, type Written } from '../sending/written'
import type { InputState } from './kept/leftForms'

/** What the fields say, by their names. */
export type Values = Readonly<Record<string, unknown>>

/** The names of the fields that the member has `entered`, and of the `lasting` ones among them, which no template replaces. */
interface Entries {
  entered: ReadonlySet<string>
  lasting: ReadonlySet<string>
}

export interface FillingOptions {
  /** Fields that mean something only together: an entry in one of them is one in all. */
  choice?: readonly string[]
  /** The field with the rich text. */
  text?: string
  /** Makes the fields consistent again that were filled around the member's entries. `former` is what they said before. */
  settle?: (former: Values, entries: Entries) => unknown
  /** Makes the fields keep to the member's rights. */
  demand?: () => unknown
}

const isBlank = (value: unknown) => value === '' || isEmptyList(value)

const nameOf = (field: unknown) => isRecord(field) && 'value' in field && field.name

/** Merges a list of fields one by one, by their names. Those that `offered` lacks go. */
function withFields(offered: unknown, mine: unknown, before: unknown): unknown {
  if (!Array.isArray(offered) || !Array.isArray(mine) || !mine.some(nameOf)) return mine
  const names = offered.map(nameOf)
  return mergeChanges<unknown[]>(mine, before, offered).filter((field) => names.includes(nameOf(field)))
}

/** Puts the `offered` text in the place of the one `before`, and what the member has written below it. */
function withText(offered: unknown, mine: unknown, before: unknown): unknown {
  const [text, own, former] = [offered, mine, before].map(String) as [string, string, string]
  return text === former ? own : text + (own.startsWith(former) ? own.slice(former.length) : own)
}

export type Filling = ReturnType<typeof createFilling>

/** What fills the fields, and what the member has entered over that. `written` is what all of the form says now. */
export function createFilling(
  fields: () => object,
  written: () => Written,
  { choice = [], text, settle, demand = () => undefined }: FillingOptions,
) {
  /** What the fields would say without the member's entries. */
  let filled = written()
  let replaced: NonNullable<InputState['replaced']> = []
  const pending = new Set<Promise<unknown>>()
  let overruled = 0

  const put = (name: string, value: unknown) => Object.assign(fields(), { [name]: value })

  function entriesIn(now: Written, before = filled): Set<string> {
    const names = [...now.keys()].filter((name) => now.get(name) !== before.get(name))
    return new Set(names.some((name) => choice.includes(name)) ? [...names, ...choice] : names)
  }

  /** Has the fields keep to the member's rights, and tells them if one of their entries gives way. */
  function enforce(): void {
    const before = written()
    const entries = entriesIn(before)
    demand()
    const changed = [...written()].filter(([name, value]) => value !== before.get(name))
    for (const [name, value] of changed) filled.set(name, value)
    if (!changed.some(([name]) => entries.has(name))) return
    overruled++
    toast.error(t('Your rights do not allow this choice. Please check who can read this.', 'mobileApp'))
  }

  /**
   * Puts in what is not the member's: a preset, a default, a template or what a type proposes. Their entries stay. It must
   * not wait for anything.
   */
  function fill(change: () => unknown, since?: Written): void {
    const [before, mine] = [written(), { ...fields() } as Record<string, unknown>]
    const entered = entriesIn(before)
    const lasting = since ? entriesIn(before, since) : entered
    change()
    const offered = { ...fields() } as Record<string, unknown>
    const offers = written()
    filled = new Map(filled)
    for (const name of entered) {
      if (!(name in mine) || offers.get(name) === before.get(name)) continue
      const former = read(filled.get(name))
      filled.set(name, offers.get(name))
      if (isBlank(mine[name])) continue
      if (name === text) put(name, withText(offered[name], mine[name], former))
      else if (lasting.has(name) || isBlank(offered[name]))
        put(name, withFields(offered[name], mine[name], former))
    }
    settle?.(mine, { entered, lasting })
    for (const [name, value] of written()) if (!entered.has(name)) filled.set(name, value)
    enforce()
  }

  return {
    /** The names of the fields in which the member has entered something. */
    entered: () => entriesIn(written()),
    /** What the field would say without that. */
    before: (name: string) => filled.get(name),
    /** That has changed, and the member's entry is one over the new value. */
    refill: (name: string, value: string | undefined) => filled.set(name, value),

    fill,
    enforce,

    /** Fills the form from a template, which can be taken out again. */
    putIn(change: () => unknown, since?: Written): void {
      const [before, bases] = [{ ...fields() } as Record<string, unknown>, filled]
      fill(change, since)
      replaced = Object.entries(fields())
        .filter(([name, value]) => value !== before[name])
        .map(([name]) => ({ name, value: before[name], base: bases.get(name) }))
    },

    /**
     * Takes out what the template before has brought, but for what the member has changed since. The next one gives way to what
     * they have entered `since`.
     */
    takeOut: (since?: Written): void => {
      const entries = entriesIn(written())
      for (const { name, value, base } of replaced.filter((field) => !entries.has(field.name))) {
        put(name, value)
        filled.set(name, base)
        since?.set(name, write(value))
      }
      replaced = []
    },

    /** Takes a time that the form `proposes`, unless the member has set one. */
    renew(proposes: object): void {
      const now = written()
      for (const [name, value] of Object.entries(proposes)) {
        if (now.get(name) === filled.get(name)) put(name, value)
        filled.set(name, write(value))
      }
    },

    /** What the present template has replaced, for `restart`. */
    replaced: () => replaced,

    /** Counts as filled in what the form said by then. */
    restart(mark: Written, replacedBefore = replaced): void {
      filled = mark
      replaced = replacedBefore
    },

    /** "Send" waits for `filling`, and is called off if that fails. The caller tells the member why. */
    awaits: (filling: Promise<unknown>): void => {
      pending.add(filling)
      void Promise.allSettled([filling]).then(() => pending.delete(filling))
    },

    /** Undefined if the form is filled. Otherwise resolves once it is, with whether it may be sent and all entries have stayed. */
    whenFilled: (): Promise<boolean> | undefined => {
      const before = overruled
      async function wait(): Promise<boolean> {
        const outcomes = await Promise.allSettled(pending)
        if (overruled !== before || outcomes.some(({ status }) => status === 'rejected')) return false
        return pending.size ? wait() : true
      }
      return pending.size ? wait() : undefined
    },
  }
}

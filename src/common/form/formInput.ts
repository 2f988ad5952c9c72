import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { t } from '@/i18n/lang'
import { recordOf } from '@/lib/collections/recordOf'
import { currentMinute } from '@/lib/dates/currentTime'
import { isRecord } from '@/lib/wire'
import { mergeChanges, read, write } from '@/shell/form/mergeChanges'
import { mistypedIn } from '@/ui/fields/errorsInSight'
import { contentOf } from '@/ui/markup/inert'
import { toast } from '@/ui/toast/toast'
import type { OpenForm } from '@/ui/fields/openForms'
import { pathOf } from '../attachments/attachmentRecord'
import type { UploadApi } from '../uploads/uploads'
import type { InputState, KeptContents } from './leftForms'
import { inPlainWords, replacedWords, type FormWords } from './formWords'
import { OtherResponse } from './otherResponse'

type Written = Map<string, string | undefined>

/** The member's files, as part of a form's contents. What the form attaches by itself is hidden. */
function filesIn({ visible, queue, uploading, failed, awaitsPicture }: UploadApi): unknown {
  const stored = visible.map((file) => [file.ID, pathOf(file)])
  return [stored, queue.length + uploading.length + failed.length + Number(awaitsPicture)]
}

/** What each field says, as a text by which it can be compared. */
export const writtenOf = (contents: object): Written =>
  new Map(Object.entries(contents).map(([name, value]) => [name, write(value)]))

/** What a form says now, as plain data. */
export const copyOf = (contents: object): object => JSON.parse(JSON.stringify(contents)) as object

/** Whether a form says what it did `before`. */
export const saysSame = (contents: object, before?: object): boolean =>
  isRecord(before) && Object.entries(contents).every(([name, value]) => write(value) === write(before[name]))

/** An empty list, or one of switches that are all off. */
const isEmptyList = (value: unknown) => Array.isArray(value) && !value.some(Boolean)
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

/** What the fields say, by their names. */
type Values = Readonly<Record<string, unknown>>

export interface InputOptions<Form = object> {
  /** What the form says to its reader. The member is told of it before what others have changed there gives way. */
  inWords?: (form: Form) => FormWords
  /** The member's files. */
  uploads?: MaybeRefOrGetter<UploadApi>
  /** Contents beside the fields, such as a checklist, which keeps the member's entries by itself. */
  beside?: () => object
  /** Reads what the phone keeps beside the fields, and puts it back. */
  part?: { read(): object | undefined; put(stored: object): void }
  /** Fields that mean something only together: an entry in one of them is one in all. */
  choice?: readonly string[]
  /**
   * Takes over what others have changed in the `choice`, as far as the member's own change of it, made to `before`, leaves it open.
   * Gives what has changed in `before` by that alone.
   */
  followChoice?: (before: Values, now: Values) => object | undefined
  /** What the form proposes by the clock, once what it has proposed has passed. Nothing where the member has set a time. */
  byClock?: () => object | false | undefined
  /** The field with the rich text. */
  text?: string
  /** Makes the fields consistent again that were filled around the member's entries. `former` is what they said before. */
  settle?: (former: Values, entries: Entries) => unknown
  /** Makes the fields keep to the member's rights. */
  demand?: () => unknown
}

/** The names of the fields that the member has `entered`, and of the `lasting` ones among them, which no template replaces. */
interface Entries {
  entered: ReadonlySet<string>
  lasting: ReadonlySet<string>
}

export type FormInput = ReturnType<typeof createFormInput>

/**
 * The state of an open form: what its fields say, and what stood in those in which the member has entered something. Whatever
 * else changes them does so by `fill`, `catchUp` or `enforce`.
 */
export function createFormInput<Form extends object>(
  fields: () => Form,
  {
    inWords = inPlainWords,
    uploads,
    beside,
    part,
    choice = [],
    followChoice,
    byClock,
    text,
    settle,
    demand = () => undefined,
  }: InputOptions<NoInfer<Form>> = {},
) {
  function contents(): object {
    const files = toValue(uploads)
    return { ...fields(), ...beside?.(), ...(files && { files: filesIn(files) }) }
  }
  const written = () => writtenOf(contents())
  /** What the fields would say without the member's entries. */
  let filled = written()
  /** What the server had in each field at the last `catchUp` or `compareWith`. A field that is missing is as it was `filled`. */
  let stored: Written = new Map()
  /** The open form, whose `tried` may have arrived. */
  let open: Pick<OpenForm, 'tried' | 'phase'> = { phase: 'editing' }
  let replaced: NonNullable<InputState['replaced']> = []
  const pending = new Set<Promise<unknown>>()
  let overruled = 0

  function entriesIn(now: Written, before = filled): Set<string> {
    const names = [...now.keys()].filter((name) => now.get(name) !== before.get(name))
    return new Set(names.some((name) => choice.includes(name)) ? [...names, ...choice] : names)
  }

  /** What the server had in a field when the member changed it. */
  const baseOf = (name: string) => (stored.has(name) ? stored : filled).get(name)
  /** The same of all that may have changed by `now`. A list that was never read counts as unchanged. */
  const formerOf = (now: Values): Values =>
    recordOf([...choice, ...Object.keys(now)], (name) => {
      const saved = baseOf(name)
      return saved === undefined && Array.isArray(now[name]) ? now[name] : read(saved)
    })
  const put = (name: string, value: unknown) => Object.assign(fields(), { [name]: value })
  function setBase(name: string, saved: string | undefined): void {
    if (saved !== baseOf(name)) filled.set(name, saved)
    stored.set(name, saved)
  }

  /**
   * After a lost answer, counts what was sent as stored if it has arrived, so that the member's next changes are made to that. A save
   * arrives whole: by one of its changes, the others are there.
   */
  function settleSent(now: Written): void {
    const { said, isKnown = false } = open.tried ?? {}
    if (!said && !isKnown) return
    // Nobody knows with what words another phone has sent it. So all that this form says is the member's.
    const sent = said ? writtenOf(said) : now
    const isThere = ([name, text]: [string, string | undefined]) => {
      const [mine, before] = [sent.get(name), baseOf(name)]
      return mine !== before && write(mergeChanges(read(mine), read(before), read(text))) === text
    }
    if (!isKnown && ![...now].some(isThere)) return
    const hasChanged = !saysSame(contents(), said)
    for (const [name, text] of now) {
      if (text === baseOf(name)) continue
      // With a choice the server forgets what belongs to it, which whoever takes that back still wants.
      setBase(name, hasChanged && isEmptyList(read(text)) ? text : sent.get(name))
    }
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

  /** Undefined if the form is filled. Otherwise resolves once it is, with whether it may be sent and all entries have stayed. */
  function whenFilled(): Promise<boolean> | undefined {
    const before = overruled
    async function wait(): Promise<boolean> {
      const outcomes = await Promise.allSettled(pending)
      if (overruled !== before || outcomes.some(({ status }) => status === 'rejected')) return false
      return pending.size ? wait() : true
    }
    return pending.size ? wait() : undefined
  }

  /** What is on its way, or may have arrived, stays as it was shown. So does a time that its field cannot read, until that is mended. */
  function followClock(): void {
    if (open.phase !== 'editing' || open.tried || mistypedIn(document).length) return
    const now = written()
    for (const [name, value] of Object.entries(byClock?.() || {})) {
      if (now.get(name) === filled.get(name)) put(name, value)
      filled.set(name, write(value))
    }
  }

  return {
    contents,

    /** For `putBack`, which makes the form exactly what it is now. */
    keep(): KeptContents {
      const changed = [...written()].filter(([name, value]) => value !== baseOf(name))
      const before = Object.fromEntries(changed.map(([name]) => [name, baseOf(name) ?? null]))
      const state = { fields: { ...fields() }, names: Object.keys(fields()), before, replaced }
      return { state, part: part?.read(), files: toValue(uploads)?.toKeep() }
    },

    /** Gives whether the form still has all fields in which something was entered. */
    putBack({ state, part: entries, files }: KeptContents): boolean {
      const known = written()
      // What has no value is not written down, and what the form has got since begins as in a new one. The rest must not be missing
      // for a moment, since others look at the form.
      Object.assign(fields(), { ...recordOf(state.names, () => undefined), ...state.fields })
      const before = Object.entries(state.before).map(([name, value]) => [name, value ?? undefined] as const)
      filled = new Map([...written(), ...before])
      stored = new Map()
      replaced = state.replaced ?? []
      if (entries) part?.put(entries)
      if (files) toValue(uploads)?.restore(files)
      followClock()
      return Object.keys(state.before).every((name) => known.has(name))
    },

    /** Whether anything would be lost, if only what was sent of it. */
    hasEntries: (): boolean => open.tried !== undefined || entriesIn(written()).size > 0,

    /** Whether the member has changed what the form has under that name. */
    hasChanged: (name: string): boolean => entriesIn(written()).has(name),

    /** What stood in the field before the member changed it: a default, or what a type, a template or the stored item says. */
    before: (name: string): unknown => read(baseOf(name)),

    /** "Send" waits for `filling`, and is called off if that fails. The caller tells the member why. */
    awaits: (filling: Promise<unknown>): void => {
      pending.add(filling)
      void Promise.allSettled([filling]).then(() => pending.delete(filling))
    },

    /** For a template that the member chooses: it replaces what they have entered before this mark. */
    mark: written,

    /** Counts what the form said at `mark` as filled in, not as entered: it has been saved, or given up. */
    forget(mark = written()): void {
      filled = mark
      stored = new Map()
    },

    fill,

    followClock,

    /**
     * Takes out what the template before has brought, but for what the member has changed since. The next one gives way to what
     * they have entered `since`.
     */
    takeOut(since?: Written): void {
      const entries = entriesIn(written())
      for (const { name, value, base } of replaced.filter((field) => !entries.has(field.name))) {
        put(name, value)
        filled.set(name, base)
        since?.set(name, write(value))
      }
      replaced = []
    },

    /** Fills the form from a template, which can be taken out again. */
    putIn(change: () => unknown, since?: Written): void {
      const [before, bases] = [{ ...fields() } as Record<string, unknown>, filled]
      fill(change, since)
      replaced = Object.entries(fields())
        .filter(([name, value]) => value !== before[name])
        .map(([name]) => ({ name, value: before[name], base: bases.get(name) }))
      followClock()
    },

    enforce,

    /** Ties the input to its open form, in whose scope it follows the clock. */
    join(form: Pick<OpenForm, 'tried' | 'phase' | 'describe'>): void {
      open = form
      form.describe({ contents, whenFilled })
      if (byClock) watch(() => currentMinute().getTime(), followClock, { immediate: true })
    },

    /** For a form that its draft has filled: compares it with the `item` that it changes. Fields that this lacks are the member's. */
    compareWith(item: object): void {
      const unknown = recordOf(Object.keys(fields()), () => undefined)
      stored = writtenOf({ ...unknown, ...item })
    },

    /** Takes over what others have saved: `now` would fill the form today. Throws an `OtherResponse` where theirs would go. */
    catchUp(now: object): void {
      const present = writtenOf(now)
      settleSent(present)
      const [form, entries] = [fields() as Record<string, unknown>, entriesIn(written())]
      const isChosen = choice.some((name) => entries.has(name) && name in now)
      const before = formerOf({ ...now })
      /** The fields in which the member's change takes the place of others'. */
      const contested = new Set(isChosen ? choice : [])
      const restored: string[] = []
      for (const [name, value] of Object.entries(now)) {
        function note(removed?: string): void {
          contested.add(name)
          if (removed && contentOf(removed)) restored.push(`${t('Removed', 'tasks')}: ${removed}`)
        }
        if (!isChosen || !choice.includes(name))
          put(name, mergeChanges<unknown>(form[name], before[name], value, note))
      }
      const followed = isChosen ? followChoice?.(before, { ...now }) : undefined
      const says = (values: object) => inWords({ ...fields(), ...values })
      const known = () => [before, { ...before, ...followed }, {}].flatMap(says)
      const theirs = contested.size ? [...replacedWords(says(now), known()), ...restored] : []
      // Until the member agrees to replace that, each save asks.
      for (const [name, text] of present) if (!theirs.length || !contested.has(name)) setBase(name, text)
      if (!theirs.length) return
      throw new OtherResponse(theirs, () => present.forEach((text, name) => setBase(name, text)))
    },
  }
}

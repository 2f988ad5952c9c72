import { t } from '@/i18n/lang'
import { recordOf } from '@/lib/collections/recordOf'
import type { SentTry } from '@/ui/fields/openForms'
import { contentOf } from '@/ui/markup/inert'
import { mergeChanges, read, write } from '../sending/mergeChanges'
import { OtherResponse } from '../sending/otherResponse'
import { isEmptyList, saysSame, writtenOf, type Written } from '../sending/written'
import type { Filling, FillingOptions, Values } from './filling'
import { inPlainWords, replacedWords, type FormWords } from './formWords'

export interface StoredOptions<Form = object> extends Pick<FillingOptions, 'choice'> {
  /** What the form says to its reader. The member is told of it before what others have changed there gives way. */
  inWords?: (form: Form) => FormWords
  /**
   * Takes over what others have changed in the `choice`, as far as the member's own change of it, made to `before`, leaves it open.
   * Gives what has changed in `before` by that alone.
   */
  followChoice?: (before: Values, now: Values) => object | undefined
}

/** What the server has in the form's fields, and how others' changes of that are taken over. */
export function createStoredFields<Form extends object>(
  fields: () => Form,
  contents: () => object,
  filling: Filling,
  { inWords = inPlainWords, choice = [], followChoice }: StoredOptions<Form>,
) {
  /** As of the last `catchUp` or `compareWith`. A field that is missing is as it was filled. */
  let stored: Written = new Map()

  /** What the server had in a field when the member changed it. */
  const baseOf = (name: string) => (stored.has(name) ? stored.get(name) : filling.before(name))
  /** The same of all that may have changed by `now`. A list that was never read counts as unchanged. */
  const formerOf = (now: Values): Values =>
    recordOf([...choice, ...Object.keys(now)], (name) => {
      const saved = baseOf(name)
      return saved === undefined && Array.isArray(now[name]) ? now[name] : read(saved)
    })
  function setBase(name: string, saved: string | undefined): void {
    if (saved !== baseOf(name)) filling.refill(name, saved)
    stored.set(name, saved)
  }

  /**
   * After a lost answer, counts what was sent as stored if it has arrived, so that the member's next changes are made to that. A save
   * arrives whole: by one of its changes, the others are there.
   */
  function settleSent(now: Written, { said, isKnown = false }: SentTry): void {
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

  /**
   * Puts into the fields what others have made of them by `now`. Gives those in which the member's change takes the place of theirs,
   * and what it brings back.
   */
  function merge(before: Values, now: Values, isChosen: boolean) {
    const form = fields() as Record<string, unknown>
    const contested = new Set(isChosen ? choice : [])
    const restored: string[] = []
    for (const [name, value] of Object.entries(now)) {
      if (isChosen && choice.includes(name)) continue
      const merged = mergeChanges<unknown>(form[name], before[name], value, (removed) => {
        contested.add(name)
        if (removed && contentOf(removed)) restored.push(`${t('Removed', 'tasks')}: ${removed}`)
      })
      Object.assign(fields(), { [name]: merged })
    }
    return { contested, restored }
  }

  return {
    baseOf,

    /** The form was filled anew. */
    forget(): void {
      stored = new Map()
    },

    /** For a form that its draft has filled: compares it with the `item` that it changes. Fields that this lacks are the member's. */
    compareWith: (item: object): void => {
      const unknown = recordOf(Object.keys(fields()), () => undefined)
      stored = writtenOf({ ...unknown, ...item })
    },

    /**
     * Takes over what others have saved: `now` would fill the form today. What was `tried` may have arrived. Throws an `OtherResponse`
     * where theirs would go.
     */
    catchUp(now: object, tried: SentTry = {}): void {
      const present = writtenOf(now)
      settleSent(present, tried)
      const entered = filling.entered()
      const isChosen = choice.some((name) => entered.has(name) && name in now)
      const before = formerOf({ ...now })
      const { contested, restored } = merge(before, { ...now }, isChosen)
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

import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { recordOf } from '@/lib/collections/recordOf'
import { currentMinute } from '@/lib/dates/currentTime'
import { mistypedIn } from '@/ui/fields/errorsInSight'
import type { OpenForm } from '@/ui/fields/openForms'
import { read } from '../sending/mergeChanges'
import { pathOf } from '../attachments/attachmentRecord'
import type { UploadApi } from '../uploads/uploads'
import { isEmptyList, writtenOf, type Written } from '../sending/written'
import { createFilling, type FillingOptions } from './filling'
import type { KeptContents } from './kept/leftForms'
import { createStoredFields, type StoredOptions } from './storedFields'

/** The member's files, as part of a form's contents. What the form attaches by itself is hidden. */
function filesIn({ visible, queue, uploading, failed, awaitsPicture }: UploadApi): unknown {
  const stored = visible.map((file) => [file.ID, pathOf(file)])
  return [stored, queue.length + uploading.length + failed.length + Number(awaitsPicture)]
}

export interface InputOptions<Form = object> extends FillingOptions, StoredOptions<Form> {
  /** The member's files. */
  uploads?: MaybeRefOrGetter<UploadApi>
  /** Contents beside the fields, such as a checklist, which keeps the member's entries by itself. */
  beside?: () => object
  /** Reads what the phone keeps beside the fields, and puts it back. */
  part?: { read(): object | undefined; put(stored: object): void }
  /** What the form proposes by the clock, once what it has proposed has passed. Nothing where the member has set a time. */
  byClock?: () => object | false | undefined
}

export type FormInput = ReturnType<typeof createFormInput>

/**
 * The state of an open form: what its fields say, and what stood in those in which the member has entered something. Whatever
 * else changes them does so by `fill`, `catchUp` or `enforce`.
 */
export function createFormInput<Form extends object>(
  fields: () => Form,
  { uploads, beside, part, byClock, ...options }: InputOptions<NoInfer<Form>> = {},
) {
  function contents(): object {
    const files = toValue(uploads)
    return { ...fields(), ...beside?.(), ...(files && { files: filesIn(files) }) }
  }
  const written = () => writtenOf(contents())
  const filling = createFilling(fields, written, options)
  const stored = createStoredFields(fields, contents, filling, options)
  const { fill, enforce, takeOut, awaits, whenFilled } = filling
  /** What the server does not have, as of the last `catchUp`. */
  const unsaved = () => [...written()].filter(([name, value]) => value !== stored.baseOf(name))
  /** The open form, whose `tried` may have arrived. */
  let open: Pick<OpenForm, 'tried' | 'phase'> = { phase: 'editing' }

  /** What is on its way, or may have arrived, stays as it was shown. So does a time that its field cannot read, until that is mended. */
  function followClock(): void {
    if (open.phase !== 'editing' || open.tried || mistypedIn(document).length) return
    filling.renew(byClock?.() || {})
  }

  return {
    contents,
    fill,
    enforce,
    takeOut,
    awaits,
    followClock,
    compareWith: stored.compareWith,
    catchUp: (now: object): void => stored.catchUp(now, open.tried),

    /** Fills the form from a template, which can be taken out again. */
    putIn(change: () => unknown, since?: Written): void {
      filling.putIn(change, since)
      followClock()
    },

    /** Whether anything would be lost, if only what was sent of it. */
    hasEntries: (): boolean => open.tried !== undefined || filling.entered().size > 0,

    /**
     * Whether the stored item says all that the form does, as of the last `catchUp`. What that can't compare,
     * such as a new photo, counts as missing there. An empty list says as much as none.
     */
    isStored: (): boolean =>
      unsaved().every(([name, value]) => value === undefined && isEmptyList(read(stored.baseOf(name)))),

    /** Whether the member has changed what the form has under that name. */
    hasChanged: (name: string): boolean => filling.entered().has(name),

    /** What stood in the field before the member changed it: a default, or what a type, a template or the stored item says. */
    before: (name: string): unknown => read(stored.baseOf(name)),

    /** For a template that the member chooses: it replaces what they have entered before this mark. */
    mark: written,

    /** Counts what the form said at `mark` as filled in, not as entered: it has been saved, or given up. */
    forget(mark = written()): void {
      filling.restart(mark)
      stored.forget()
    },

    /** For `putBack`, which makes the form exactly what it is now. */
    keep(): KeptContents {
      const before = Object.fromEntries(unsaved().map(([name]) => [name, stored.baseOf(name) ?? null]))
      const names = Object.keys(fields())
      const state = { fields: { ...fields() }, names, before, replaced: filling.replaced() }
      return { state, part: part?.read(), files: toValue(uploads)?.toKeep() }
    },

    /** Gives whether the form still has all fields in which something was entered. */
    putBack({ state, part: entries, files }: KeptContents): boolean {
      const known = written()
      // What has no value is not written down, and what the form has got since begins as in a new one. The rest must not be missing
      // for a moment, since others look at the form.
      Object.assign(fields(), { ...recordOf(state.names, () => undefined), ...state.fields })
      const before = Object.entries(state.before).map(([name, value]) => [name, value ?? undefined] as const)
      filling.restart(new Map([...written(), ...before]), state.replaced ?? [])
      stored.forget()
      if (entries) part?.put(entries)
      if (files) toValue(uploads)?.restore(files)
      followClock()
      return Object.keys(state.before).every((name) => known.has(name))
    },

    /** Ties the input to its open form, in whose scope it follows the clock. */
    join(form: Pick<OpenForm, 'tried' | 'phase' | 'describe'>): void {
      open = form
      form.describe({ contents, whenFilled })
      if (byClock) watch(() => currentMinute().getTime(), followClock, { immediate: true })
    },
  }
}

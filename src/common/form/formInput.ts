import { ref } from 'vue'
import type { UploadApi } from '../uploads/uploads'
import { mergeChanges, write } from '@/shell/form/mergeChanges'

const read = (text: string | undefined): unknown => (text === undefined ? undefined : JSON.parse(text))

/** The member's files, as part of a form's contents. What the form attaches by itself is hidden. */
export function filesIn({ visible, queue, uploading, failed, awaitsPicture }: UploadApi): unknown {
  const stored = visible.map(({ ID, fileName }) => [ID, fileName])
  return [stored, queue.length + uploading.length + failed.length + Number(awaitsPicture)]
}

/** By name, whatever `contents` gives now. */
const writtenOf = (contents: () => object) =>
  new Map<string, string | undefined>(Object.entries(contents()).map(([name, value]) => [name, write(value)]))

/** Gives a function that tells whether anything is different by then. */
export function watchChanges(contents: () => object): () => boolean {
  const before = writtenOf(contents)
  return () => [...writtenOf(contents)].some(([name, text]) => text !== before.get(name))
}

export type FormInput = ReturnType<typeof createFormInput>

/**
 * Tells what the member has entered from what the form was filled with. `contents` gives all that they can change, by
 * name.
 */
export function createFormInput(contents: () => object) {
  const written = () => writtenOf(contents)
  let filled = written()
  /** As it was when others' changes were last taken over, which is what has been sent since. */
  const sent = new Map<string, string | undefined>()
  const hasChanged = (name: string): boolean => written().get(name) !== filled.get(name)

  return {
    contents,
    /** Whether it may have been saved, since the last try to send it was not answered. */
    isInDoubt: ref(false),

    /** Whether anything would be lost. */
    hasEntries: (): boolean => [...written()].some(([name, text]) => text !== filled.get(name)),

    /** Whether the member has changed what `contents` gives under that name. */
    hasChanged,

    /** What the member has entered in these fields. */
    own<Form extends object>(form: Form): Partial<Form> {
      const now = written()
      const own: Partial<Form> = {}
      for (const name in form) if (now.get(name) !== filled.get(name)) own[name] = form[name]
      return own
    },

    /** Makes a change that is not the member's: a preset's, a default's or a rule's. It must not wait for anything. */
    fill<Result>(change: () => Result): Result {
      const before = written()
      const result = change()
      const isOwn = (name: string) => before.get(name) !== filled.get(name)
      filled = new Map([...written()].map(([name, text]) => [name, isOwn(name) ? filled.get(name) : text]))
      return result
    },

    /**
     * Takes over what others have changed since the form was filled. `now` is what would fill it today. The fields of `choice`
     * mean something only together: they stay if the member has changed one of them.
     */
    catchUp<Form extends object>(
      form: Form,
      now: Partial<Form>,
      choice: readonly (keyof Form & string)[] = [],
    ): void {
      const isChosen = choice.some(hasChanged)
      for (const name in now) {
        if (isChosen && choice.includes(name)) continue
        const present = write(now[name])
        // A try without an answer may have arrived.
        if (present !== sent.get(name))
          Object.assign(form, {
            [name]: mergeChanges<unknown>(form[name], read(filled.get(name)), now[name]),
          })
        filled.set(name, present)
        sent.set(name, write(form[name]))
      }
    },
  }
}

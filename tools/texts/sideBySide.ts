import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { conventionOf } from './conventions.ts'
import type { Problem } from './extract.ts'
import { keySet } from './keySet.ts'
import { ENGLISH, englishOf, type Language, sourcePath } from './languages.ts'
import { apart, besideCancel } from './neighbours.ts'
import { idOf } from './sources.ts'
import { type Translation, translationsOf } from './translations.ts'

const CANCEL = 'mobileApp: Cancel'
/** As many letters of a verb stay the same in its other forms. */
const STEM = 5

function idOfPlace(place: string): string {
  const [, category = '', text = ''] = /^(\w+): (.*)$/.exec(place) ?? []
  return idOf({ category, text })
}

/** Greek moves the accent from form to form. */
const plain = ({ value }: Translation, { tag }: Language) =>
  String(value).toLocaleLowerCase(tag).normalize('NFD').replaceAll('\u0301', '').normalize('NFC')

/** Where a member cannot tell two texts apart, or would take the wrong one of two buttons. */
export function problemsSideBySide(root: string, language: Language): Problem[] {
  const translations = translationsOf(root, language)
  const file = sourcePath(language.id)
  const shown = (places: string[]) => places.flatMap((place) => translations.get(idOfPlace(place)) ?? [])
  const problem = ({ value, from }: Translation, message: string): Problem[] => {
    // What a variant takes over is reported once, for the language that has it.
    if (from !== language.id) return []
    const json = readFileSync(join(root, file), 'utf8')
    const line = json.slice(0, json.indexOf(JSON.stringify(value))).split('\n').length
    return [{ file, line, message: `"${String(value)}" ${message}` }]
  }

  const alike = apart.map(shown).flatMap((row) =>
    row.flatMap((one, index) => {
      const twin = row.slice(0, index).find((other) => plain(other, language) === plain(one, language))
      return twin ? problem(one, `stands for "${twin.text}" and, beside it, for "${one.text}".`) : []
    }),
  )
  const cancel = translations.get(idOfPlace(CANCEL))
  if (!cancel) return alike
  const verb = plain(cancel, language)
  const stem = conventionOf(language.id).hasNoBlanks ? verb : verb.slice(0, STEM)
  const cancelling = shown(besideCancel).filter((one) => plain(one, language).includes(stem))
  return [
    ...alike,
    ...cancelling.flatMap((one) =>
      problem(one, `has the verb of "${String(cancel.value)}", the button beside it that changes nothing.`),
    ),
  ]
}

/** What `neighbours.ts` names, but no screen shows any more. */
export function unknownNeighbours(root: string): Problem[] {
  const known = keySet(root, englishOf(ENGLISH))
  return [CANCEL, ...apart.flat(), ...besideCancel]
    .filter((place) => !known.has(idOfPlace(place)))
    .map((place) => ({ file: 'tools/texts/neighbours.ts', line: 1, message: `No screen shows "${place}".` }))
}

import { isDeepStrictEqual } from 'node:util'
import type { Entry } from '../../src/i18n/localeRecord.ts'
import { addressesFormally, isInformal } from './conventions.ts'
import { extractAll, keysByEdition, keySet } from './keySet.ts'
import type { Language } from './languages.ts'
import { EVERYWHERE, idOf, readEntries, readSource, type SourceEntry, sourceKeyOf } from './sources.ts'
import { textOf, type Translation, translationsOf } from './translations.ts'

/** One text to translate, however many keys show it. */
export interface WorkLine {
  /** In English. */
  value: Entry
  keys: SourceEntry[]
  /** The source files that ask for it; none for a label that is only asked for at run time. */
  files: string[]
  note: string
  /** The text has another sense elsewhere, so that this translation is for these keys alone. */
  isSense: boolean
  /** What the language shows now: its own text, or the one that a variant takes over. */
  inherited?: Entry
}

/** What a translator has to know of a text, laid out like a source. A note under a category splits its key off. */
export const NOTES = 'src/i18n/catalogues/notes.json'
const ANY_NUMBER = 'any number'

const placeOf = (category: string, key: string) => `${category}: ${key}`

function noteOn(notes: Map<string, Entry>, key: SourceEntry): { note: string; isSense: boolean } {
  const own = notes.get(placeOf(key.category, sourceKeyOf(key)))
  const general = notes.get(placeOf(EVERYWHERE, textOf(key.value)))
  const holdsNumber = typeof key.value === 'string' && /%(count|number)\b/.test(key.value)
  const parts = [own ?? general, holdsNumber ? ANY_NUMBER : '']
  return { note: parts.filter(Boolean).join('; '), isSense: Boolean(own) }
}

/** Every text of the language's edition, in the order in which the code asks for them. */
export function workLines(root: string, language: Language): WorkLine[] {
  const keys = keySet(root, language)
  const notes = new Map(
    readEntries(root, NOTES).map((entry) => [placeOf(entry.category, sourceKeyOf(entry)), entry.value]),
  )
  const files = new Map<string, Set<string>>()
  for (const key of extractAll(root).keys) {
    files.set(idOf(key), (files.get(idOf(key)) ?? new Set()).add(key.file))
  }

  const lines = new Map<string, WorkLine>()
  for (const id of new Set([...files.keys(), ...keys.keys()])) {
    const key = keys.get(id)
    if (!key?.text) continue
    const { note, isSense } = noteOn(notes, key)
    const name = JSON.stringify([key.value, note])
    const line = lines.get(name) ?? { value: key.value, keys: [], files: [], note, isSense }
    line.keys.push(key)
    line.files = [...new Set([...line.files, ...(files.get(id) ?? [])])]
    lines.set(name, line)
  }
  return [...lines.values()]
}

/** Whether a variant may need a text of its own in place of the one that it would take over. */
function mayDiffer(
  language: Language,
  key: SourceEntry,
  inherited: Translation,
  from: Map<string, SourceEntry>,
) {
  const isOtherEdition = !isDeepStrictEqual(from.get(idOf(key))?.value, key.value)
  const isTooFormal = isInformal(language.id) && [inherited.value].flat().some(addressesFormally)
  return isOtherEdition || isTooFormal
}

/** What a language still lacks, or with `all` every text of its edition beside what it shows now. */
export function workList(root: string, language: Language, all = false): WorkLine[] {
  const keysOf = keysByEdition(root)
  const translations = translationsOf(root, language, keysOf)
  const written = new Set(readSource(root, language.id).map(idOf))
  const isMissing = (key: SourceEntry, isSense: boolean) => {
    const found = translations.get(idOf(key))
    if (found?.from === language.id) return isSense && !written.has(idOf(key))
    return !found || mayDiffer(language, key, found, keysOf(found.from))
  }
  return workLines(root, language)
    .filter(({ keys, isSense }) => all || keys.some((key) => isMissing(key, isSense)))
    .map((line) => ({
      ...line,
      inherited: line.keys.map((key) => translations.get(idOf(key))?.value).find(Boolean),
    }))
}

/** Translations of texts that nothing asks for any more. */
export function unusedTexts(root: string, language: Language): SourceEntry[] {
  const keys = keySet(root, language)
  const texts = new Set([...keys.values()].map(({ value }) => textOf(value)))
  return readSource(root, language.id).filter((entry) =>
    entry.category === EVERYWHERE ? !texts.has(sourceKeyOf(entry)) : !keys.has(idOf(entry)),
  )
}

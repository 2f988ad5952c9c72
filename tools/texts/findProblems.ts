/*
 * Gathers the faults in texts as one flat list of problems, each with a file, a line and a
 * message. `findProblems` checks the code and the server's words once, then each language's
 * source, its calendar names and its side-by-side comparison. The checks share no state of their
 * own; they meet in `idOf`, by which keys from the code, the English sources and the translations
 * are matched.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { calendarNames, type Entry } from '../../src/i18n/localeRecord.ts'
import { entryFault, hasMarkup, isCodeWord, MARKUP_MESSAGE } from './entryRules.ts'
import type { Problem } from './extract.ts'
import { readGlossary } from './glossary.ts'
import { englishLabels, extractAll, extractServerWords, keySet } from './keySet.ts'
import { ENGLISH, englishOf, isEnglish, type Language, sourcePath } from './languages.ts'
import { problemsSideBySide } from './sideBySide.ts'
import { asWritten, idOf, readSource, type SourceEntry, sourceKeyOf, type TextKey } from './sources.ts'
import { translationsOf } from './translations.ts'

function problemsInCode(root: string): Problem[] {
  const { keys, problems } = extractAll(root)
  const labelled = englishLabels(root, englishOf(ENGLISH))

  const keyProblems = keys.flatMap((key) => {
    const { file, line, category, text, plural = '' } = key
    // Markup is tested first and ends the check, so a key gets one message at most.
    if (hasMarkup(text) || hasMarkup(plural)) return [{ file, line, message: MARKUP_MESSAGE }]
    if (!isCodeWord(text) || labelled.has(idOf(key))) return []
    const message = `"${text}" is a code word. Give it an English label under "${category}" in ${sourcePath(ENGLISH)}.`
    return [{ file, line, message }]
  })
  return [...problems, ...keyProblems]
}

/** The catalogues have what the code asks for and what the English source lists, so the server's words have to be there. */
function problemsInServerWords(root: string): Problem[] {
  const known = keySet(root, englishOf(ENGLISH))
  // Only the keys are used here; what `extract` reports as problems in the server's code is not
  // passed on.
  return extractServerWords(root)
    .keys.filter((key) => !known.has(idOf(key)))
    .map(({ file, line, category, text }) => {
      const message = `No catalogue has "${text}" under "${category}". List it there in ${sourcePath(ENGLISH)}.`
      return { file, line, message }
    })
}

function lineOf(json: string, key: TextKey): number {
  // Relies on the layout of the file, with one space between colon and brace. The search for the
  // key starts after this heading, as the same key may stand under several categories.
  const categoryAt = json.indexOf(`"${key.category}": {`)
  const keyAt = json.indexOf(`${JSON.stringify(sourceKeyOf(key))}:`, categoryAt + 1)
  return json.slice(0, Math.max(keyAt, 0)).split('\n').length
}

/** What an entry of a source has to render. */
function englishFor(entry: SourceEntry, keys: Map<string, SourceEntry>, language: Language): Entry {
  if (isEnglish(language.id)) return isCodeWord(entry.text) ? '' : asWritten(entry)
  // For a code word this finds the English label, which is what a translator has to render, not
  // the word itself.
  return keys.get(idOf(entry))?.value ?? asWritten(entry)
}

function problemsInSource(root: string, language: Language): Problem[] {
  const entries = readSource(root, language.id)
  // Has to come before the read below, since `readFileSync` throws if the file does not exist.
  if (entries.length === 0) return []
  const file = sourcePath(language.id)
  const json = readFileSync(join(root, file), 'utf8')
  const keys = keySet(root, englishOf(language.id))
  const { kept } = readGlossary(root, language)
  return entries.flatMap((entry) => {
    const message = entryFault(entry, englishFor(entry, keys, language), language, kept)
    return message ? [{ file, line: lineOf(json, entry), message }] : []
  })
}

/** Names that stand twice in a list, or not at all, would make two months or days look alike. */
function problemsInCalendar(root: string, language: Language): Problem[] {
  const translations = translationsOf(root, language)
  const file = 'tools/texts/givenTexts.ts'
  if (translations.size === 0) return []
  return Object.entries(calendarNames).flatMap(([list, keys]) => {
    const names = keys.map((text) => translations.get(idOf({ category: 'mobileApp', text }))?.value)
    // An empty or missing name fails `every`; a repeated one shrinks the set, so twelve months
    // with one name used twice give 11 instead of 12.
    const isSound = names.every(Boolean) && new Set(names).size === keys.length
    return isSound ? [] : { file, line: 1, message: `${language.id} lacks or repeats a name in ${list}.` }
  })
}

/** Everything that would show a member a wrong text. A missing translation is not among it. */
export function findProblems(root: string, languages: Language[]): Problem[] {
  return [
    ...problemsInCode(root),
    ...problemsInServerWords(root),
    ...languages.flatMap((language) => [
      ...problemsInSource(root, language),
      ...problemsInCalendar(root, language),
      ...problemsSideBySide(root, language),
    ]),
  ]
}

import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { entryFault, hasMarkup, isCodeWord, MARKUP_MESSAGE } from './entryRules.ts'
import type { Problem } from './extract.ts'
import { extractAll } from './keySet.ts'
import { ENGLISH, type Language } from './languages.ts'
import { idOf, mergeSources, readSource, sourceKeyOf, sourcePath, type TextKey } from './sources.ts'

function problemsInCode(root: string): Problem[] {
  const { keys, problems } = extractAll(root)
  const labelled = mergeSources(root, [ENGLISH])

  const keyProblems = keys.flatMap((key) => {
    const { file, line, category, text, plural = '' } = key
    if (hasMarkup(text) || hasMarkup(plural)) return [{ file, line, message: MARKUP_MESSAGE }]
    if (!isCodeWord(text) || labelled.has(idOf(key))) return []
    const message = `"${text}" is a code word. Give it an English label under "${category}" in ${sourcePath(ENGLISH)}.`
    return [{ file, line, message }]
  })
  return [...problems, ...keyProblems]
}

function lineOf(json: string, key: TextKey): number {
  const categoryAt = json.indexOf(`"${key.category}": {`)
  const keyAt = json.indexOf(`${JSON.stringify(sourceKeyOf(key))}:`, categoryAt + 1)
  return json.slice(0, Math.max(keyAt, 0)).split('\n').length
}

function problemsInSource(root: string, language: Language): Problem[] {
  const file = sourcePath(language.id)
  const json = readFileSync(join(root, file), 'utf8')
  return readSource(root, language.id).flatMap((entry) => {
    const message = entryFault(entry, language)
    return message ? [{ file, line: lineOf(json, entry), message }] : []
  })
}

/** Everything that would show a member a wrong text. A missing translation is not among it. */
export function findProblems(root: string, languages: Language[]): Problem[] {
  return [...problemsInCode(root), ...languages.flatMap((language) => problemsInSource(root, language))]
}

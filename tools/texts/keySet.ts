import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { join, sep } from 'node:path'
import { categories } from './categories.ts'
import { extract, type Extraction } from './extract.ts'
import { chainOf, englishOf, isEnglish, type Language } from './languages.ts'
import { placeholder } from './placeholder.ts'
import { asWritten, byId, readSource, type SourceEntry } from './sources.ts'

const extractions = new Map<string, Extraction & { changed: number }>()

function extractFile(root: string, file: string): Extraction {
  const path = join(root, file)
  const changed = statSync(path).mtimeMs
  const known = extractions.get(path)
  if (known?.changed === changed) return known

  const fresh = { ...extract(file, readFileSync(path, 'utf8')), changed }
  extractions.set(path, fresh)
  return fresh
}

function extractFolder(root: string, folder: string): Extraction {
  if (!existsSync(join(root, folder))) return { keys: [], problems: [] }
  const found = readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(ts|vue)$/.test(file) && !/\.(test\.ts|gallery\.vue)$/.test(file))
    .map((file) => [folder, ...file.split(sep)].join('/'))
    .sort()
    .map((file) => extractFile(root, file))
  return { keys: found.flatMap(({ keys }) => keys), problems: found.flatMap(({ problems }) => problems) }
}

/** Reads every source file whose texts a member can see; a file is parsed again only after it changed. */
export const extractAll = (root: string): Extraction => extractFolder(root, 'src')

/** The words that the server sends and the client looks up, as far as the demo server marks them. */
export const extractServerWords = (root: string): Extraction => extractFolder(root, 'demo-server')

/** What the English sources of a language's edition list, by `idOf`. */
export const englishLabels = (root: string, language: Language): Map<string, SourceEntry> =>
  byId(
    chainOf(language)
      .filter(isEnglish)
      .toReversed()
      .flatMap((id) => readSource(root, id)),
  )

/**
 * Every key of a language's edition with its English display text, by `idOf` and in catalogue order: what the
 * code asks for, and what the English sources list.
 */
export function keySet(root: string, language: Language): Map<string, SourceEntry> {
  const asked = [...placeholder, ...extractAll(root).keys].map((key) => ({ ...key, value: asWritten(key) }))
  const entries = [...asked, ...englishLabels(root, language).values()].sort(
    (a, b) => categories.indexOf(a.category) - categories.indexOf(b.category),
  )
  return byId(entries)
}

export type KeysOf = (languageId: string) => Map<string, SourceEntry>

/** Gives the keys of a language's edition, and reads the code only once for each. */
export function keysByEdition(root: string): KeysOf {
  const known = new Map<string, Map<string, SourceEntry>>()
  return (languageId) => {
    const english = englishOf(languageId)
    const keys = known.get(english.id) ?? keySet(root, english)
    known.set(english.id, keys)
    return keys
  }
}

import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { type Categories, type Entry, entryKey, KEY_SEPARATOR } from '../../src/i18n/localeRecord.ts'
import { isRecord } from '../../src/lib/wire.ts'
import { sourcePath } from './languages.ts'

/** What the code asks for: a text, or a text with its plural, in a category. */
export interface TextKey {
  category: string
  text: string
  plural?: string
}

export interface SourceEntry extends TextKey {
  value: Entry
}

/** The section of a source whose keys are English texts, and serve every category that shows them. */
export const EVERYWHERE = '*'

/** Tells keys apart across categories. */
export const idOf = (key: TextKey): string => `${key.category}:${entryKey(key.text, key.plural)}`

/** In a source file, a text without a plural is its own key. */
export const sourceKeyOf = ({ text, plural }: TextKey): string => (plural ? entryKey(text, plural) : text)

/** What the lookup shows when it finds no entry. */
export const asWritten = ({ text, plural }: TextKey): Entry => (plural ? [text, plural] : text)

function isEntry(value: unknown): value is Entry {
  return (
    typeof value === 'string' || (Array.isArray(value) && value.every((form) => typeof form === 'string'))
  )
}

/** The entries of a file that is laid out like a source; none if there is no such file. */
export function readEntries(root: string, path: string): SourceEntry[] {
  if (!existsSync(join(root, path))) return []
  const source: unknown = JSON.parse(readFileSync(join(root, path), 'utf8'))
  if (!isRecord(source)) throw new Error(`${path} must hold an object of categories`)

  return Object.entries(source).flatMap(([category, entries]) => {
    if (!isRecord(entries)) throw new Error(`${path}: "${category}" must hold an object of entries`)
    return Object.entries(entries).map(([key, value]) => {
      if (!isEntry(value)) throw new Error(`${path}: "${key}" must hold a text or a list of texts`)
      const [text = '', plural] = key.split(KEY_SEPARATOR)
      return { category, text, plural, value }
    })
  })
}

/** A language's source as it is written. */
export const readSource = (root: string, id: string): SourceEntry[] => readEntries(root, sourcePath(id))

/** The entries by `idOf`; of several for one key, the last. */
export const byId = <Item extends TextKey>(entries: Item[]): Map<string, Item> =>
  new Map(entries.map((entry) => [idOf(entry), entry]))

export function byCategory(entries: SourceEntry[], keyOf: (key: TextKey) => string): Categories {
  const categories: Categories = {}
  for (const entry of entries) (categories[entry.category] ??= {})[keyOf(entry)] = entry.value
  return categories
}

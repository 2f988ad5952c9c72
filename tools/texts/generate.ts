import { isDeepStrictEqual } from 'node:util'
import { type Categories, entryKey } from '../../src/i18n/localeRecord.ts'
import type { Language } from './languages.ts'
import { fillTemplate } from './localeTemplate.ts'
import { asWritten, idOf, readSource, type SourceEntry } from './sources.ts'

/** The entries of the given sources by `idOf`; of several for one key, the first source's. */
export function mergeSources(root: string, ids: string[]): Map<string, SourceEntry> {
  const entries = ids.toReversed().flatMap((id) => readSource(root, id))
  return new Map(entries.map((entry) => [idOf(entry), entry]))
}

/** An entry that only repeats its key is left out: the lookup shows the same without it. */
export function generateCatalogue(root: string, language: Language): string {
  const categories: Categories = {}
  for (const entry of mergeSources(root, [language.id, ...language.fallback]).values()) {
    if (isDeepStrictEqual(entry.value, asWritten(entry))) continue
    const category = (categories[entry.category] ??= {})
    category[entryKey(entry.text, entry.plural)] = entry.value
  }

  return fillTemplate({
    languageID: language.id,
    pluralFunction: language.plural.expression,
    domainData: JSON.stringify(categories),
  })
}

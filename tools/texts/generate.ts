import { isDeepStrictEqual } from 'node:util'
import { entryKey } from '../../src/i18n/localeRecord.ts'
import { englishLabels, keysByEdition } from './keySet.ts'
import type { Language } from './languages.ts'
import { fillTemplate } from './localeTemplate.ts'
import { asWritten, byCategory, idOf, type SourceEntry } from './sources.ts'
import { translationsOf } from './translations.ts'

/**
 * What a language's module has to carry. Left out are translations of texts that nothing asks for any more,
 * and entries that only repeat their key, for which the lookup shows the same without them.
 */
function shippedEntries(root: string, language: Language): SourceEntry[] {
  const keysOf = keysByEdition(root)
  const translations = translationsOf(root, language, keysOf)
  const entries = [...new Map([...englishLabels(root, language), ...translations]).values()].filter(
    (entry) => !isDeepStrictEqual(entry.value, asWritten(entry)),
  )
  // What an English source lists is a key by that alone, so without translations the code need not be read.
  if (translations.size === 0) return entries
  return entries.filter((entry) => keysOf(language.id).has(idOf(entry)))
}

export function generateCatalogue(root: string, language: Language): string {
  const categories = byCategory(shippedEntries(root, language), (key) => entryKey(key.text, key.plural))
  return fillTemplate({
    languageID: language.id,
    languageTag: language.tag,
    pluralFunction: language.plural.expression,
    domainData: JSON.stringify(categories),
  })
}

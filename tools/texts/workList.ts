import type { Categories } from '../../src/i18n/localeRecord.ts'
import { keySet, translationsOf } from './keySet.ts'
import type { Language } from './languages.ts'
import { byCategory, idOf, readSource, sourceKeyOf } from './sources.ts'

export interface WorkList {
  /** In the form of a source file, with the English text in place of each translation. */
  missing: Categories
  /** Translations of texts that nothing asks for any more. */
  unused: Categories
}

export function workList(root: string, language: Language): WorkList {
  const keys = keySet(root, language)
  const translated = translationsOf(root, language)
  const missing = [...keys.values()].filter((entry) => entry.text && !translated.has(idOf(entry)))
  const unused = readSource(root, language.id).filter((entry) => !keys.has(idOf(entry)))
  return { missing: byCategory(missing, sourceKeyOf), unused: byCategory(unused, sourceKeyOf) }
}

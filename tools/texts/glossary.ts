import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { isRecord } from '../../src/lib/wire.ts'
import { chainOf, type Language } from './languages.ts'

/** What a language's translator settled beforehand. */
export interface Glossary {
  /** The language's word for each of our terms. */
  terms: [english: string, translation: string][]
  /** Words that the language shares with English or takes over from it. */
  kept: string[]
}

/** Names, formats and abbreviations that any language may leave as they are. */
const KEPT_BY_ALL =
  'quivora Morvaine zub Android API CSV GPS HTML ID iOS MB NFC OK PDF PIN PMS PNG QR SSO URL XLSX'.split(' ')

const glossaryPath = (id: string): string => `src/i18n/catalogues/${id}.glossary.json`

/** A variant shares the glossary of the language that it falls back on. */
export function readGlossary(root: string, language: Language): Glossary {
  const path = chainOf(language)
    .map((id) => join(root, glossaryPath(id)))
    .find(existsSync)
  const file: unknown = path ? JSON.parse(readFileSync(path, 'utf8')) : {}
  const { terms, kept } = isRecord(file) ? file : {}
  return {
    terms: Object.entries(isRecord(terms) ? terms : {}).map(([term, word]) => [term, String(word)]),
    kept: [...KEPT_BY_ALL, ...(Array.isArray(kept) ? kept.map(String) : [])],
  }
}

/*
 * Serves generated modules that exist only in memory: a table that imports each catalogue on
 * demand, and the catalogues themselves. An id is marked when it is resolved, and loading answers
 * only to marked ids.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { generateCatalogue } from './generate.ts'
import { chainOf, languages, offeredLanguages, sourcePath } from './languages.ts'

const TABLE = 'virtual:catalogues'
const moduleOf = (languageId: string) => `${TABLE}/${languageId}.js`

/** Vite's mark for a module that is no file. */
const unlisted = (id: string) => `\0${id}`

function generateTable(root: string): string {
  // For the id "de" the row is `['de', () => import('virtual:catalogues/de.js')]`.
  const rows = offeredLanguages(root).map(({ id }) => `['${id}', () => import('${moduleOf(id)}')]`)
  return `export const catalogues = new Map([${rows.join(', ')}])`
}

/** Serves `virtual:catalogues`: the table of language ids, each with its lazily loaded catalogue. */
export function cataloguePlugin(): Plugin {
  let root = ''

  return {
    name: 'catalogues',
    configResolved(config) {
      root = config.root
    },
    // Null leaves the id to other plugins.
    resolveId: (id) => (id.startsWith(TABLE) ? unlisted(id) : null),
    load(id) {
      if (id === unlisted(TABLE)) return generateTable(root)
      const language = languages.find((candidate) => id === unlisted(moduleOf(candidate.id)))
      if (!language) return null
      // Watches each existing source in the chain, so an edit to any of them makes this catalogue
      // anew.
      for (const path of chainOf(language).map((source) => join(root, sourcePath(source)))) {
        if (existsSync(path)) this.addWatchFile(path)
      }
      return generateCatalogue(root, language)
    },
  }
}

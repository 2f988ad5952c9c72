import type { Entry } from '../../src/i18n/localeRecord.ts'
import { categories } from './categories.ts'
import { entryFault } from './entryRules.ts'
import { readGlossary } from './glossary.ts'
import type { Language } from './languages.ts'
import { byId, EVERYWHERE, readSource, type SourceEntry } from './sources.ts'
import { type WorkLine, workLines } from './workList.ts'

/** Stands for a blank at either end of a text, where it would be overlooked. */
const EDGE_BLANK = '␣'
const BETWEEN_FORMS = ' | '
const MOST_FILES = 3

const writtenOut = (value: Entry) =>
  [value]
    .flat()
    .map((form) => form.replace(/^ | $/g, EDGE_BLANK))
    .join(BETWEEN_FORMS)

function filesOf({ files }: WorkLine): string {
  const more = files.length > MOST_FILES ? [`+${files.length - MOST_FILES}`] : []
  return [...files.slice(0, MOST_FILES).map((file) => file.replace('src/', '')), ...more].join(', ')
}

/** The work list as a table: number, English text, note, categories, files and what shows now, if there is a text. */
export function writeList(lines: WorkLine[]): string {
  return lines
    .map((line, index) => {
      const places = [...new Set(line.keys.map(({ category }) => category))].join(', ')
      const cells = [index + 1, writtenOut(line.value), line.note, places, filesOf(line)]
      return [...cells, line.inherited ? writtenOut(line.inherited) : ''].join('\t').trimEnd()
    })
    .join('\n')
}

const nameOf = (text?: string, note?: string) => `${text}\t${note ?? ''}`

function toEntries(line: WorkLine, answer: string): SourceEntry[] {
  const forms = answer.split(BETWEEN_FORMS).map((form) => form.trim().replaceAll(EDGE_BLANK, ' '))
  const value = typeof line.value === 'string' ? (forms[0] ?? '') : forms
  if (line.isSense) return line.keys.map((key) => ({ ...key, value }))
  const [text = '', plural] = [line.value].flat()
  return [{ category: EVERYWHERE, text, plural, value }]
}

export interface Reading {
  entries: SourceEntry[]
  faults: string[]
}

/** Reads answers, one a line: the number in the work list, a blank, the translation. */
export function readAnswers(root: string, language: Language, list: string, answers: string): Reading {
  const { kept } = readGlossary(root, language)
  const known = new Map(
    workLines(root, language).map((line) => [nameOf(writtenOut(line.value), line.note), line]),
  )
  const asked = new Map(
    list.split('\n').map((row) => {
      const [number = '', text, note] = row.split('\t')
      return [number, known.get(nameOf(text, note))]
    }),
  )
  const reading: Reading = { entries: [], faults: [] }
  for (const row of answers.split('\n').filter((text) => text.trim())) {
    const [, number = '', answer = ''] = /^(\d+)\s+(.*)$/.exec(row) ?? []
    const line = asked.get(number)
    const entries = line ? toEntries(line, answer) : []
    const fault = line
      ? entries.map((entry) => entryFault(entry, line.value, language, kept)).find(Boolean)
      : 'The work list has no such text, or the app no longer asks for it.'
    if (fault) reading.faults.push(`${row}\n  ${fault}`)
    else reading.entries.push(...entries)
  }
  return reading
}

const order = (category: string) => [EVERYWHERE, ...categories].indexOf(category)

/** A language's source with new entries in place of those that it had for the same keys. */
export function mergeIntoSource(root: string, language: Language, entries: SourceEntry[]): SourceEntry[] {
  return [...byId([...readSource(root, language.id), ...entries]).values()].sort(
    (a, b) => order(a.category) - order(b.category) || (a.text < b.text ? -1 : 1),
  )
}

import { numberText } from '@/lib/typedNumber'
import { contentOf } from '@/ui/markup/inert'
import { piecesOf } from '../sending/mergeChanges'

/** The fields of a form that hold words. */
export const WORDS = ['title', 'headline', 'name', 'question', 'text', 'body']

/**
 * What a form says to its reader: the label of each field, and the value as it shows it. That may be markup. The `key` tells apart what
 * reads the same.
 */
export type FormWords = readonly (readonly [
  label: string,
  value: string | number | null | undefined,
  key?: string | number | null,
])[]

/** Of a form that holds little more than words, which speak for themselves. */
export const inPlainWords = (form: object): FormWords =>
  Object.entries(form).flatMap(([name, value]) =>
    WORDS.includes(name) && typeof value === 'string' ? [['', value] as const] : [],
  )

/** Each paragraph by itself, since others may have written in another one. */
function linesOf([label, value, key]: FormWords[number]) {
  const text = typeof value === 'number' ? numberText(value) : (value ?? '')
  const lines = piecesOf(text).filter(contentOf)
  const shown = label ? (lines.length ? lines : ['–']).map((line) => `${label}: ${line}`) : lines
  return shown.map((line) => ({ line, says: [contentOf(line), key].join() }))
}

/** What `theirs` says that nothing `known` does. */
export function replacedWords(theirs: FormWords, known: FormWords): string[] {
  const written = new Set(known.map(String))
  const news = theirs.filter((words) => !written.has(String(words)))
  const labels = news.map(([label]) => label)
  const lines = known.filter(([label]) => labels.includes(label)).flatMap(linesOf)
  const said = new Set(lines.map(({ says }) => says))
  return news.flatMap(linesOf).flatMap(({ line, says }) => (said.has(says) ? [] : line))
}

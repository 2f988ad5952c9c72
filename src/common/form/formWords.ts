import { numberText } from '@/lib/typedNumber'
import { piecesOf } from '@/shell/form/mergeChanges'
import { contentOf, textToHtml } from '@/ui/markup/inert'
import { WORDS } from './otherResponse'

/** What a form says to its reader: the label of each field, and the value as it shows it. That may be markup. */
export type FormWords = readonly (readonly [label: string, value: string | number | null | undefined])[]

/** Reads as `text`, and yet differs by its `key` from another one that reads the same. */
export const keyedText = (text: string, key: string | number): string =>
  `${text}<img src="${textToHtml(String(key))}">`

/** Of a form that holds little more than words, which speak for themselves. */
export const inPlainWords = (form: object): FormWords =>
  Object.entries(form).flatMap(([name, value]) =>
    WORDS.includes(name) && typeof value === 'string' ? [['', value] as const] : [],
  )

/** Each paragraph by itself, since others may have written in another one. */
function linesOf([label, value]: FormWords[number]): string[] {
  const text = typeof value === 'number' ? numberText(value) : (value ?? '')
  const lines = piecesOf(text).filter(contentOf)
  return label ? (lines.length ? lines : ['–']).map((line) => `${label}: ${line}`) : lines
}

/** What `theirs` says that nothing `known` does. */
export function replacedWords(theirs: FormWords, known: FormWords): string[] {
  const written = new Set(known.map(String))
  const news = theirs.filter((words) => !written.has(String(words)))
  const labels = news.map(([label]) => label)
  const lines = new Set(
    known.filter(([label]) => labels.includes(label)).flatMap((words) => linesOf(words).map(contentOf)),
  )
  return news.flatMap(linesOf).filter((line) => !lines.has(contentOf(line)))
}

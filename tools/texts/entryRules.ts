import { categories } from './categories.ts'
import { isEnglish, type Language } from './languages.ts'
import type { SourceEntry } from './sources.ts'

/** "%count", "%count%", "[user_name]" and "@{}@"; a lone percent sign has to be kept as well. */
const PLACEHOLDER = /%\w+%?|%|\[\w+]|@\{}@/g

/** A key such as "doneTaskState", "sort_priority" or "/mine", which is not fit to be shown. */
export function isCodeWord(text: string): boolean {
  return /^(\/[\w/]+|\[\w+]|\w*_\w*|[a-z]{2,}[A-Z]\w*)$/.test(text)
}

export function hasMarkup(text: string): boolean {
  return /<\/?[a-z][^>]*>|&(\w+|#\w+);/i.test(text)
}

export const MARKUP_MESSAGE = 'Texts are shown as plain text and must hold no markup.'

const placeholdersOf = (text: string) => (text.match(PLACEHOLDER) ?? []).toSorted().join(' ')
const edgeBlanksOf = (text: string) => `${text.startsWith(' ') ? '<' : ''}${text.endsWith(' ') ? '>' : ''}`

/** `renders` are the English texts that the form may stand for. */
function formFault(form: string, renders: string[], language: Language): string | undefined {
  if (hasMarkup(form)) return MARKUP_MESSAGE

  const expected = renders.map((text) => (isCodeWord(text) ? '' : placeholdersOf(text)))
  if (!expected.includes(placeholdersOf(form))) {
    return `"${form}" must hold exactly the placeholders of its key: ${expected.at(-1) || 'none'}.`
  }
  if (!isEnglish(language.id) && !renders.map(edgeBlanksOf).includes(edgeBlanksOf(form))) {
    return `"${form}" must begin and end with a blank exactly where its key does.`
  }
  return undefined
}

/** What is wrong with an entry of a language's source, if anything. */
export function entryFault(
  { category, text, plural, value }: SourceEntry,
  language: Language,
): string | undefined {
  if (!categories.includes(category)) return `"${category}" is no category; see tools/texts/categories.ts.`
  if (!plural) {
    return typeof value === 'string'
      ? formFault(value, [text], language)
      : `"${text}" takes one text, not a list.`
  }

  const { forms } = language.plural
  if (typeof value === 'string' || value.length !== forms) return `"${text}" takes a list of ${forms} forms.`
  // In some languages the first form also serves 21 or 31, and then needs the count as the plural does.
  return value
    .map((form, index) => formFault(form, index === 0 ? [text, plural] : [plural], language))
    .find(Boolean)
}

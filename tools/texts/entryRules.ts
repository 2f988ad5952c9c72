import type { Entry } from '../../src/i18n/localeRecord.ts'
import { categories } from './categories.ts'
import { conventionOf } from './conventions.ts'
import { isEnglish, type Language } from './languages.ts'
import { EVERYWHERE, type SourceEntry } from './sources.ts'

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

/** A form beside the English texts that it may stand for. */
interface Form {
  text: string
  renders: readonly string[]
  key: string
  /** The text without its placeholders and without the words that the language takes over from English. */
  words: string
}

type FormRule = (form: Form, language: Language) => string | false | undefined

const plainText: FormRule = ({ text }) =>
  hasMarkup(text)
    ? MARKUP_MESSAGE
    : /[\n\r\t\\]/.test(text) && 'must hold no line break, no tab and no backslash.'

const placeholders: FormRule = ({ text, renders }) => {
  const expected = renders.map(placeholdersOf)
  return (
    !expected.includes(placeholdersOf(text)) &&
    `must hold exactly the placeholders of its English text: ${expected.at(-1) || 'none'}.`
  )
}

const edgeBlanks: FormRule = ({ text, renders }, { id }) => {
  const isSound = conventionOf(id).hasNoBlanks || renders.map(edgeBlanksOf).includes(edgeBlanksOf(text))
  return !isSound && 'must begin and end with a blank exactly where its English text does.'
}

const ownWords: FormRule = ({ text, renders, key, words }) => {
  if (!text.trim()) return 'is empty.'
  const isCopied = renders.includes(text) || (text === key && isCodeWord(key))
  return (
    isCopied &&
    /\p{L}/u.test(words) &&
    'is not translated. If the language has no other word for it, add it to `kept` in its glossary.'
  )
}

const ownLetters: FormRule = ({ words }, { id }) => {
  const { script, hasNoBlanks } = conventionOf(id)
  const letters = words.match(/\p{L}/gu) ?? []
  const isForeign = (letter: string) => !/\p{sc=Latin}|\p{sc=Common}/u.test(letter) && !script.test(letter)
  if (letters.some(isForeign)) return 'holds a letter of another script.'
  if (letters.length > 0 && !letters.some((letter) => script.test(letter))) {
    return 'holds no letter of its language. Words to keep go to `kept` in its glossary.'
  }
  const isMixed = (word: string) => /\p{sc=Latin}/u.test(word) && /\P{sc=Latin}/u.test(word)
  return !hasNoBlanks && (words.match(/\p{L}+/gu) ?? []).some(isMixed) && 'mixes two scripts in one word.'
}

const conventions: FormRule = ({ words }, { id }) => {
  const rule = conventionOf(id).ruledOut?.find(({ pattern }) => pattern.test(words))
  return rule && `is not written as it should be. ${rule.why}`
}

const everyLanguage: FormRule[] = [plainText, placeholders]
const translation: FormRule[] = [ownWords, ...everyLanguage, edgeBlanks, ownLetters, conventions]

function withoutKept(text: string, kept: readonly string[]): string {
  const sorted = kept
    .toSorted((a, b) => b.length - a.length)
    .map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'))
  const bare = text.replace(PLACEHOLDER, ' ')
  return sorted.length
    ? bare.replace(new RegExp(`(?<!\\p{L})(${sorted.join('|')})(?!\\p{L})`, 'giu'), ' ')
    : bare
}

/** What is wrong with an entry of a language's source, if anything. `english` is what it has to render. */
export function entryFault(
  { category, text: key, value }: SourceEntry,
  english: Entry,
  language: Language,
  kept: readonly string[],
): string | undefined {
  if (category !== EVERYWHERE && !categories.includes(category)) {
    return `"${category}" is no category; see tools/texts/categories.ts.`
  }
  const { forms, isFirstForMany } = language.plural
  const texts = [value].flat()
  if (typeof english === 'string') {
    if (typeof value !== 'string') return `"${key}" takes one text, not a list.`
  } else if (typeof value === 'string' || texts.length !== forms) {
    return `"${key}" takes a list of ${forms} forms.`
  }
  if (!key) return undefined

  const renders = [english].flat()
  const rules = isEnglish(language.id) ? everyLanguage : translation
  for (const [index, text] of texts.entries()) {
    // The first form may stand for one alone, or for 0 or 21 as well, and then has to name the count.
    const own = index === 0 && !isFirstForMany ? renders : renders.slice(-1)
    const form = { text, renders: own, key, words: withoutKept(text, kept) }
    const fault = rules.map((rule) => rule(form, language)).find(Boolean)
    if (fault) return fault === MARKUP_MESSAGE ? fault : `"${text}" ${fault}`
  }
  return undefined
}

/*
 * Turns a language's translations into hints for a human reader. Pairs of English and translation
 * are gathered once from the work lines and then looked at twice: one by one, for a missed
 * glossary term or great length, and grouped by translation, for one wording that serves different
 * English texts. Unused texts come from a list of their own and are put last.
 */
import type { Entry } from '../../src/i18n/localeRecord.ts'
import { groupBy } from '../../src/lib/collections/groupBy.ts'
import { readGlossary } from './glossary.ts'
import type { Language } from './languages.ts'
import { translationsOf } from './translations.ts'
import { unusedTexts, workLines } from './workList.ts'

interface Pair {
  english: string
  text: string
}

const LONGEST_LABEL = 24
const oneLine = (value: Entry) => [value].flat().join(' | ')

function pairsOf(root: string, language: Language): Pair[] {
  const translations = translationsOf(root, language)
  return workLines(root, language).flatMap(({ value, keys }) => {
    const texts = keys.flatMap(({ category, text, plural = '' }) => {
      // The map is keyed by `idOf`, so its key is rebuilt here, with nothing after the separator
      // when there is no plural. A text taken over from a fallback language is left out.
      const found = translations.get(`${category}:${text}-|-${plural}`)
      return found?.from === language.id ? oneLine(found.value) : []
    })
    return [...new Set(texts)].map((text) => ({ english: oneLine(value), text }))
  })
}

/** What of a word stays the same in most of its forms. */
const stemOf = (word: string) => word.toLowerCase().slice(0, Math.max(3, word.length - 3))

/**
 * Any one of the translations split at " / " is enough, and only its stem has to occur:
 * "Speichern" is looked for as "speich".
 */
function withoutTerm({ english, text }: Pair, terms: [string, string][]): string | undefined {
  const missed = terms.find(([term, translation]) => {
    const words = translation.split(' / ')
    const isAsked = new RegExp(`\\b${term}s?\\b`, 'i').test(english)
    return isAsked && !words.some((word) => text.toLowerCase().includes(stemOf(word)))
  })
  return missed && `does not say "${missed[1]}" for "${missed[0]}"`
}

/**
 * For "Save" the limit is 1.8 * 4 + 6 = 13.2, so 14 characters are too many.
 */
const isFarLonger = ({ english, text }: Pair) =>
  english.length <= LONGEST_LABEL && text.length > 1.8 * english.length + 6

const essence = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}%]/gu, '')

/** What a second reader should look at. None of it has to be wrong. */
export function remarksOn(root: string, language: Language): string[] {
  const pairs = pairsOf(root, language)
  const { terms } = readGlossary(root, language)
  const byText = groupBy(pairs, ({ text }) => text.toLowerCase())
  const shared = [...byText].flatMap(([text, same]) => {
    // English texts that differ only in case, blanks or punctuation fall on one key and do not
    // count as different.
    const differing = new Map(same.map(({ english }) => [essence(english), english]))
    return differing.size > 1 ? `"${text}" stands for: ${[...differing.values()].join(' / ')}` : []
  })
  const single = pairs.flatMap((pair) => {
    const remark = withoutTerm(pair, terms) ?? (isFarLonger(pair) ? 'is far longer than the English' : '')
    return remark ? `"${pair.text}" (${pair.english}) ${remark}` : []
  })
  const unused = unusedTexts(root, language).map(
    ({ category, text }) => `${category}: "${text}" is not shown`,
  )
  return [...single, ...shared, ...unused]
}

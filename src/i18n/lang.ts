import { activeLocale } from './activeLocale'
import { type Entry, entryKey } from './localeRecord'
import { applyReplaces, type Replacements } from './replacements'

export type { Replacements }

function findEntry(key: string, category: string): Entry | undefined {
  const { categories } = activeLocale.value
  return categories.get(category)?.[key] ?? categories.get('custom')?.[key]
}

/**
 * The text in the member's language; without an entry, the text itself. A template or `computed` that calls it
 * follows a change of language.
 */
export function t(text: string, category: string, replacements?: Replacements): string {
  const entry = findEntry(entryKey(text), category)
  return applyReplaces(typeof entry === 'string' ? entry : text, replacements)
}

/** The form of a text that fits `count`. The count itself goes in as a replacement like any other value. */
export function tn(
  text: string,
  plural: string,
  count: number,
  category: string,
  replacements?: Replacements,
): string {
  const index = activeLocale.value.pluralCat(count)
  const entry = findEntry(entryKey(text, plural), category)
  const form = typeof entry === 'object' ? entry[index] : undefined
  return applyReplaces(form ?? (index === 0 ? text : plural), replacements)
}

/** Marks a text that is stored now and looked up later with `tKey`. */
export function mark<Text extends string>(text: Text, _category: string): Text {
  return text
}

/** Looks up a key that is only known at run time. */
export function tKey(key: string, category: string, replacements?: Replacements): string {
  return t(key, category, replacements)
}

const names = () => activeLocale.value.DATETIME_FORMATS

/** The member's language, and its names of months and days. Index 0 is January, or Sunday. */
export const lang = {
  tag: () => activeLocale.value.tag,
  monthListShort: () => names().SHORTMONTH,
  weekDayListShort: () => names().SHORTDAY,
  month: (index: number) => names().MONTH[index] ?? '',
  day: (index: number) => names().DAY[index] ?? '',
  dayShort: (index: number) => names().SHORTDAY[index] ?? '',
}

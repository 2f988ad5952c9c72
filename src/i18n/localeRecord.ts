// The catalogue generator reads this file too, outside the bundler, hence the plain path.
import { DAY_NAMES, MONTH_NAMES } from '../lib/dates/format.ts'

/** A display text, or for a counted text its forms, indexed by `pluralCat`. */
export type Entry = string | readonly string[]

/** Category name -> entry key -> entry. */
export type Categories = Record<string, Record<string, Entry>>

/** Stands between the English text and its plural in an entry key. */
export const KEY_SEPARATOR = '-|-'

export function entryKey(text: string, plural = ''): string {
  return text + KEY_SEPARATOR + plural
}

/** The English names are keys of the category `mobileApp`; each language's lists are their translations. */
export const calendarNames = {
  MONTH: MONTH_NAMES.slice(0, 12),
  SHORTMONTH: MONTH_NAMES.slice(12),
  DAY: DAY_NAMES.slice(0, 7),
  SHORTDAY: DAY_NAMES.slice(7),
}

const datePatterns = {
  AMPMS: ['AM', 'PM'],
  medium: 'dd.MM.yyyy HH:mm:ss',
  short: 'dd.MM.yy HH:mm',
  fullDate: 'EEEE, d. MMMM y',
  longDate: 'd. MMMM y',
  mediumDate: 'dd.MM.yyyy',
  shortDate: 'dd.MM.yy',
  mediumTime: 'HH:mm:ss',
  shortTime: 'HH:mm',
}

function numberPattern(minFrac: number, maxFrac: number, suffix: string) {
  const signs = { posPre: '', posSuf: suffix, negPre: '-', negSuf: suffix }
  return { minInt: 1, minFrac, macFrac: 0, ...signs, gSize: 3, lgSize: 3, maxFrac }
}

const NUMBER_FORMATS = {
  DECIMAL_SEP: ',',
  GROUP_SEP: '.',
  /** For plain numbers, and for amounts of money. */
  PATTERNS: [numberPattern(0, 3, ''), numberPattern(2, 2, '\u00A0¤')],
  CURRENCY_SYM: '€',
} as const

/** One language's catalogue. Date patterns and number settings are the same in every language. */
export interface LocaleRecord {
  DATETIME_FORMATS: Record<keyof typeof calendarNames, readonly string[]> & typeof datePatterns
  NUMBER_FORMATS: typeof NUMBER_FORMATS
  pluralCat: (count: number) => number
  id: string
  /** What the page declares as its language. */
  tag: string
  categories: ReadonlyMap<string, Record<string, Entry>>
}

export function createLocaleRecord(
  id: string,
  pluralCat: (count: number) => number,
  categories: Categories,
  tag = 'en',
): LocaleRecord {
  const translate = (names: string[]) =>
    names.map((name) => String(categories.mobileApp?.[entryKey(name)] ?? name))

  return {
    DATETIME_FORMATS: {
      MONTH: translate(calendarNames.MONTH),
      SHORTMONTH: translate(calendarNames.SHORTMONTH),
      DAY: translate(calendarNames.DAY),
      SHORTDAY: translate(calendarNames.SHORTDAY),
      ...datePatterns,
    },
    NUMBER_FORMATS,
    pluralCat,
    id,
    tag,
    categories: new Map(Object.entries(categories)),
  }
}

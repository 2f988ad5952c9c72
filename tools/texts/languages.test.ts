/*
 * Checks each language's generated module against the `Intl` data of the runtime. The module's
 * names are first adjusted by `differences` and then compared in lower case; its plural function
 * is compared with `Intl.PluralRules` over many counts.
 */
import { existsSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import type { LocaleRecord } from '../../src/i18n/localeRecord.ts'
import { languages } from './languages.ts'

/** Where a language's names are not written as `Intl` writes them. */
interface Difference {
  /** The locale whose names it has. */
  locale?: string
  /**
   * Both functions change the module's name, not the one from `Intl`, before the two are compared.
   */
  month?: (name: string) => string
  day?: (name: string) => string
  /** How many letters of a month's name are the same, where `Intl` has it in another case. */
  sameLetters?: number
}

const differences: Partial<Record<string, Difference>> = {
  'bs_BA.utf8.quivora': { locale: 'hr' },
  'sr_RS.utf8.quivora': { locale: 'hr' },
  'sw_TZ.utf8.quivora': { locale: 'en' },
  'el_GR.utf8.quivora': { sameLetters: 1 },
  'km_KH.utf8.quivora': { month: (name) => name.replace('ខែ', ''), day: (name) => name.replace('ថ្ងៃ', '') },
  'my_MM.utf8.quivora': { month: (name) => name.replace(/လ$/, ''), day: (name) => name.replace(/နေ့$/, '') },
  'th_TH.utf8.quivora': { day: (name) => `วัน${name}` },
  'uk_UA.utf8.quivora': { day: (name) => name.replace("'", 'ʼ') },
  'zh_CN.utf8.quivora': { day: (name) => name.replace('周', '星期') },
  'zh_TW.utf8.quivora': { locale: 'zh-CN' },
}

const COUNTS = Array.from({ length: 201 }, (_, count) => count)
const asWritten = (name: string) => name
const lower = (name: string) => name.toLowerCase()
/** 2023 began on a Sunday. */
const namesOf = (locale: string, field: 'month' | 'weekday') => {
  const names = new Intl.DateTimeFormat(locale, { [field]: 'long' })
  // Dates and formatter both use the local time zone, so no day shifts; 1 to 7 January 2023 give
  // Sunday to Saturday.
  return Array.from({ length: field === 'month' ? 12 : 7 }, (_, index) =>
    lower(names.format(field === 'month' ? new Date(2023, index, 1) : new Date(2023, 0, index + 1))),
  )
}

it.each(languages)(
  '$name has its own plural forms, months, days and picture',
  async ({ id, tag, plural }) => {
    const module = await vi.importActual<{ default: LocaleRecord }>(`virtual:catalogues/${id}.js`)
    const { pluralCat, DATETIME_FORMATS: names, ...record } = module.default
    expect(record).toMatchObject({ id, tag })

    const picture = record.categories.get('moments')?.['[placeholder_image_mobile_src]-|-']
    // A missing entry becomes the path `public/undefined`, so it fails here as well.
    expect(existsSync(`public/${String(picture)}`)).toBe(true)

    const { locale = tag, month = asWritten, day = asWritten, sameLetters } = differences[id] ?? {}
    // Without `sameLetters`, `slice(0, undefined)` keeps the whole name; for Greek only the first
    // letter is compared.
    const beginning = (name: string) => lower(name).slice(0, sameLetters)
    expect(names.MONTH.map(month).map(beginning)).toEqual(namesOf(locale, 'month').map(beginning))
    expect(names.DAY.map(day).map(lower)).toEqual(namesOf(locale, 'weekday'))

    // Turkish shows the first form for 0 too.
    const counts = tag === 'tr-TR' ? COUNTS.slice(1) : COUNTS
    const rules = new Intl.PluralRules(locale)
    const sizeOf = (keys: unknown[]) => new Set(keys).size
    const indices = new Set(counts.map(pluralCat))
    expect(sizeOf(counts.map((count) => rules.select(count)))).toBe(indices.size)
    // Together with the line above, this proves a one-to-one match. If form 1 covered both `few`
    // and `many`, there would be more pairs than forms.
    expect(sizeOf(counts.map((count) => `${pluralCat(count)} ${rules.select(count)}`))).toBe(indices.size)
    expect(Math.max(...indices)).toBe(plural.forms - 1)
    // Takes `COUNTS`, not `counts`, so that 0 is included for Turkish too.
    expect(COUNTS.some((count) => count !== 1 && pluralCat(count) === 0)).toBe(Boolean(plural.isFirstForMany))
  },
)

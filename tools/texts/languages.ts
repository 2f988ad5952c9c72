export interface Language {
  /** "<language>_<COUNTRY>.utf8.<edition>"; its texts are in `src/i18n/catalogues/<id>.json`. */
  id: string
  /** An expression in the count `n` that gives the index of the plural form, and how many forms there are. */
  plural: { expression: string; forms: number }
  /** Where a missing entry is taken from, nearest first. */
  fallback: string[]
}

export const ENGLISH = 'en_US.utf8.quivora'

const oneAndMany = { expression: '(n != 1)', forms: 2 }

export const languages: Language[] = [
  { id: ENGLISH, plural: oneAndMany, fallback: [] },
  { id: 'en_US.utf8.vorlane', plural: oneAndMany, fallback: [ENGLISH] },
  { id: 'sw_TZ.utf8.quivora', plural: oneAndMany, fallback: [ENGLISH] },
]

/** An English source adds keys and may reword them freely; any other source only translates. */
export const isEnglish = (id: string): boolean => id.startsWith('en_')

/** The sources that make a language's catalogue, nearest first. */
export const chainOf = (language: Language): string[] => [language.id, ...language.fallback]

import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { plurals, type PluralRule } from './plurals.ts'

export interface Language {
  /** "<language>_<COUNTRY>.utf8.<edition>"; its texts are in `src/i18n/catalogues/<id>.json`. */
  id: string
  /** In English, and in the language itself. */
  name: string
  native: string
  /** What the page declares its language as; browsers choose letters, hyphens and voices by it. */
  tag: string
  plural: PluralRule
  /** Where a missing entry is taken from, nearest first. */
  fallback: string[]
}

export const ENGLISH = 'en_US.utf8.quivora'
const ENGLISH_VORLANE = 'en_US.utf8.vorlane'
const GERMAN = 'de_DE.utf8.quivora'
const GERMAN_INFORMAL = 'de_DE.utf8.quivora_du'
const GERMAN_VORLANE = 'de_DE.utf8.vorlane'
const CROATIAN = 'hr_HR.utf8.quivora'
const BOSNIAN = 'bs_BA.utf8.quivora'

function language(id: string, name: string, native: string, differing: Partial<Language> = {}): Language {
  const tag = id.slice(0, 5).replace('_', '-')
  return { id, name, native, tag, plural: plurals.one, fallback: [ENGLISH], ...differing }
}

const english = language(ENGLISH, 'English', 'English', { fallback: [] })
const englishVorlane = language(ENGLISH_VORLANE, 'English (Vorlane)', 'English (Vorlane)')

/** Every language that the service knows. One without a source file is not part of the build yet. */
export const languages: Language[] = [
  english,
  englishVorlane,
  language(GERMAN, 'German', 'Deutsch'),
  language(GERMAN_INFORMAL, 'German (informal)', 'Deutsch (Du)', { fallback: [GERMAN, ENGLISH] }),
  language(GERMAN_VORLANE, 'German (Vorlane)', 'Deutsch (Vorlane)', {
    fallback: [GERMAN, ENGLISH_VORLANE, ENGLISH],
  }),
  language('de_DE.utf8.vorlane_du', 'German (Vorlane, informal)', 'Deutsch (Vorlane, Du)', {
    fallback: [GERMAN_INFORMAL, GERMAN_VORLANE, GERMAN, ENGLISH_VORLANE, ENGLISH],
  }),
  language('bg_BG.utf8.quivora', 'Bulgarian', 'Български'),
  language(BOSNIAN, 'Bosnian', 'Bosanski', { plural: plurals.slavic, fallback: [CROATIAN, ENGLISH] }),
  language('cs_CZ.utf8.quivora', 'Czech', 'Čeština', { plural: plurals.czech }),
  language('da_DK.utf8.quivora', 'Danish', 'Dansk'),
  language('el_GR.utf8.quivora', 'Greek', 'Ελληνικά'),
  language('es_ES.utf8.quivora', 'Spanish', 'Español'),
  language('et_EE.utf8.quivora', 'Estonian', 'Eesti'),
  language('fr_FR.utf8.quivora', 'French', 'Français', { plural: plurals.aboveOne }),
  language(CROATIAN, 'Croatian', 'Hrvatski', { plural: plurals.slavic }),
  language('hu_HU.utf8.quivora', 'Hungarian', 'Magyar'),
  language('id_ID.utf8.quivora', 'Indonesian', 'Bahasa Indonesia', { plural: plurals.none }),
  language('it_IT.utf8.quivora', 'Italian', 'Italiano'),
  language('ja_JP.utf8.quivora', 'Japanese', '日本語', { plural: plurals.none }),
  language('ka_GE.utf8.quivora', 'Georgian', 'ქართული'),
  language('km_KH.utf8.quivora', 'Khmer', 'ខ្មែរ', { plural: plurals.none }),
  language('lt_LT.utf8.quivora', 'Lithuanian', 'Lietuvių', { plural: plurals.lithuanian }),
  language('ms_MY.utf8.quivora', 'Malay', 'Bahasa Melayu', { plural: plurals.none }),
  language('my_MM.utf8.quivora', 'Burmese', 'မြန်မာ', { plural: plurals.none }),
  language('nl_NL.utf8.quivora', 'Dutch', 'Nederlands'),
  language('nn_NO.utf8.quivora', 'Norwegian', 'Norsk', { tag: 'nb' }),
  language('pl_PL.utf8.quivora', 'Polish', 'Polski', { plural: plurals.polish }),
  language('pt_PT.utf8.quivora', 'Portuguese', 'Português'),
  language('ro_RO.utf8.quivora', 'Romanian', 'Română', { plural: plurals.romanian }),
  language('ru_RU.utf8.quivora', 'Russian', 'Русский', { plural: plurals.slavic }),
  language('sk_SK.utf8.quivora', 'Slovak', 'Slovenčina', { plural: plurals.czech }),
  language('sr_RS.utf8.quivora', 'Serbian', 'Srpski', {
    tag: 'sr-Latn',
    plural: plurals.slavic,
    fallback: [BOSNIAN, CROATIAN, ENGLISH],
  }),
  language('sv_SE.utf8.quivora', 'Swedish', 'Svenska'),
  language('sw_TZ.utf8.quivora', 'Swahili', 'Kiswahili'),
  language('th_TH.utf8.quivora', 'Thai', 'ไทย', { plural: plurals.none }),
  language('tr_TR.utf8.quivora', 'Turkish', 'Türkçe', { plural: plurals.aboveOne }),
  language('uk_UA.utf8.quivora', 'Ukrainian', 'Українська', { plural: plurals.slavic }),
  language('vi_VN.utf8.quivora', 'Vietnamese', 'Tiếng Việt', { plural: plurals.none }),
  language('zh_CN.utf8.quivora', 'Chinese (simplified)', '简体中文', { plural: plurals.none }),
  language('zh_TW.utf8.quivora', 'Chinese (traditional)', '繁體中文', { plural: plurals.none }),
]

/** Where a language's texts are written. */
export const sourcePath = (id: string): string => `src/i18n/catalogues/${id}.json`

/** The languages that have a source, and so are built and offered to members. */
export const offeredLanguages = (root: string): Language[] =>
  languages.filter(({ id }) => existsSync(join(root, sourcePath(id))))

/** An English source adds keys and may reword them freely; any other source only translates. */
export const isEnglish = (id: string): boolean => id.startsWith('en_')

/** The sources that make a language's catalogue, nearest first. */
export const chainOf = (language: Language): string[] => [language.id, ...language.fallback]

/** The English of a language's edition. */
export const englishOf = (id: string): Language => (id.includes('.vorlane') ? englishVorlane : english)

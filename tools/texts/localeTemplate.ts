/** The module of every catalogue. `createLocaleRecord` adds what all languages share, and the calendar names. */
const localeTemplate = `import { createLocaleRecord } from '@/i18n/localeRecord'

export default createLocaleRecord('[[languageID]]', (n) => Number([[pluralFunction]]), [[domainData]], '[[languageTag]]')
`

export type Slots = Record<'languageID' | 'languageTag' | 'pluralFunction' | 'domainData', string>

export function fillTemplate(slots: Slots): string {
  return localeTemplate.replace(/\[\[(\w+)]]/g, (_slot, name: keyof Slots) => slots[name])
}

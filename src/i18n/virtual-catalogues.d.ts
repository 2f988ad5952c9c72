/** Written by `tools/texts/cataloguePlugin.ts`. */
declare module 'virtual:catalogues' {
  import type { LocaleRecord } from '@/i18n/localeRecord'

  // The keys are language ids, so `has` answers without loading anything.
  export const catalogues: ReadonlyMap<string, () => Promise<{ default: LocaleRecord }>>
}

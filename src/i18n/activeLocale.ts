import { shallowRef } from 'vue'
import { createLocaleRecord } from './localeRecord'

/**
 * The catalogue that every lookup reads. Until the first one has loaded it has no id and no entries, so texts
 * show as they are written in the code.
 */
export const activeLocale = shallowRef(createLocaleRecord('', (count) => (count === 1 ? 0 : 1), {}))

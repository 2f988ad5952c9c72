import { catalogues } from 'virtual:catalogues'
import { activeLocale } from './activeLocale'

export const DEFAULT_LANGUAGE = 'en_US.utf8.quivora'

let latestChoice = 0

export const localeLoader = {
  /** Language ids come from the server; only those in this build's table of catalogues can be loaded. */
  has: (id: string): boolean => catalogues.has(id),

  /** The id of the catalogue in use (reactive); empty until the first one has loaded. */
  activeId: (): string => activeLocale.value.id,

  /**
   * Loads a catalogue and puts it to use. Resolves with whether the language changed: it did not if `id` was in
   * use already, or if a later call overtook this one. Call it for the active id too, since that calls off a
   * load still under way. A failure rejects and leaves the active catalogue in place.
   */
  async activate(id: string): Promise<boolean> {
    const load = catalogues.get(id)
    if (!load) throw new Error(`There is no catalogue for the language "${id}"`)
    const choice = ++latestChoice
    if (id === activeLocale.value.id) return false

    const { default: record } = await load()
    if (choice !== latestChoice) return false
    activeLocale.value = record
    document.documentElement.lang = record.tag
    return true
  },
}

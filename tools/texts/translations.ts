import { type Entry, entryKey } from '../../src/i18n/localeRecord.ts'
import { givenTexts } from './givenTexts.ts'
import { keysByEdition, type KeysOf } from './keySet.ts'
import { chainOf, isEnglish, type Language } from './languages.ts'
import { EVERYWHERE, idOf, readSource, type SourceEntry, sourceKeyOf } from './sources.ts'

export interface Translation extends SourceEntry {
  /** The id of the source that it stands in. */
  from: string
}

/** An entry's English text in one piece, as the section `EVERYWHERE` has it for a key. */
export const textOf = (english: Entry): string =>
  typeof english === 'string' ? english : entryKey(english[0] ?? '', english[1])

/** A source with the texts that it gives for every category spread over the keys that show them. */
function translationsIn(root: string, id: string, keysOf: KeysOf): Translation[] {
  const own = readSource(root, id)
  const everywhere = new Map(
    own.filter(({ category }) => category === EVERYWHERE).map((entry) => [sourceKeyOf(entry), entry.value]),
  )
  const spread = everywhere.size
    ? [...keysOf(id).values()].flatMap((key) => {
        const value = everywhere.get(textOf(key.value))
        return value === undefined ? [] : { ...key, value }
      })
    : []
  return [...givenTexts(id), ...spread, ...own.filter(({ category }) => category !== EVERYWHERE)].map(
    ({ category, text, plural, value }) => ({ category, text, plural, value, from: id }),
  )
}

/** What a language has in its own words, or in those of a language other than English that it falls back on. */
export function translationsOf(
  root: string,
  language: Language,
  keysOf: KeysOf = keysByEdition(root),
): Map<string, Translation> {
  const sources = chainOf(language).filter((id) => !isEnglish(id))
  const entries = sources.toReversed().flatMap((id) => translationsIn(root, id, keysOf))
  return new Map(entries.map((entry) => [idOf(entry), entry]))
}

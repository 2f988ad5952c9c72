import type { Page } from '@playwright/test'
import { entryKey, type Entry } from '../../src/i18n/localeRecord'
import { keySet } from '../../tools/texts/keySet'
import { ENGLISH, languages } from '../../tools/texts/languages'
import { byCategory } from '../../tools/texts/sources'

/** What the phone's own setting for larger text does. */
export async function doubleTextSize(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(':root { font-size: 200% }')
    document.adoptedStyleSheets = [sheet]
  })
  await page.reload()
}

const PLACEHOLDER_OR_WORD = /%\w+%?|\[\w+\]|@\{\}@|\p{L}+/gu

/** Makes each word two fifths longer: "Search" becomes "Searchsea". */
const lengthen = (text: string): string =>
  text.replace(PLACEHOLDER_OR_WORD, (part) =>
    /^\p{L}/u.test(part) ? part + part.slice(0, Math.ceil(part.length * 0.4)).toLowerCase() : part,
  )

function longCatalogue(): string {
  const english = languages.filter(({ id }) => id === ENGLISH)
  const longer = (value: Entry) => (typeof value === 'string' ? lengthen(value) : value.map(lengthen))
  const entries = english.flatMap((language) => [...keySet(process.cwd(), language).values()])
  return JSON.stringify(
    byCategory(
      entries.map((entry) => ({ ...entry, value: longer(entry.value) })),
      ({ text, plural }) => entryKey(text, plural),
    ),
  )
}

/** Loads the app anew in a language whose texts are 40 % longer than the English ones. */
export async function lengthenTexts(page: Page): Promise<void> {
  const categories = longCatalogue()
  await page.route(
    (url) => url.pathname.includes(ENGLISH) && !url.search,
    (route) =>
      route.fulfill({
        contentType: 'text/javascript',
        body: `import record from '${new URL(route.request().url()).pathname}?as-built'
          export default { ...record, categories: new Map(Object.entries(${categories})) }`,
      }),
  )
  await page.reload()
}

/** The text as it stands, or with longer words. */
export const inAnyLength = (text: string | RegExp): RegExp => {
  const source = typeof text === 'string' ? text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&') : text.source
  return new RegExp(source.replace(/\p{L}+/gu, '$&\\p{L}*'), 'u')
}

import type { Page } from '@playwright/test'
import { calendarNames, entryKey, type Entry } from '../../src/i18n/localeRecord'
import { keySet } from '../../tools/texts/keySet'
import { ENGLISH, languages } from '../../tools/texts/languages'
import { byCategory } from '../../tools/texts/sources'
import { linesOn } from './answers'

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

const language = languages.filter(({ id }) => id === ENGLISH)
const english = language.flatMap((it) => [...keySet(process.cwd(), it).values()])
const longer = english.map((entry) => {
  const value: Entry = typeof entry.value === 'string' ? lengthen(entry.value) : entry.value.map(lengthen)
  return { ...entry, value }
})

declare global {
  interface Window {
    /** The keys that the app has looked up in vain since it was loaded, each with its category. */
    missingTexts?: Set<string>
  }
}

/** The app's own name, and a title that is all placeholder. */
const NEED_NO_ENTRY = /^custom: |: (morvaine|%type)$/

/** The names of months and days come with the language that the longer texts are put into. */
const names = new Set(Object.values(calendarNames).flat())
const longTexts = new Set(longer.flatMap(({ value }) => value))
const shortTexts = new Set(
  english
    .flatMap(({ value }) => value)
    .filter((text) => /\p{L}{3}/u.test(text) && !names.has(text) && !longTexts.has(text)),
)

/** What would stay English in every language: texts shown as they are, and keys that no catalogue has. */
async function untranslatable(page: Page, answers: string): Promise<string[]> {
  // The server sends the texts of its own in the member's language.
  const asTheyAre = (await linesOn(page)).filter((text) => shortTexts.has(text) && !answers.includes(text))
  const missing = await page.evaluate(() => [...(window.missingTexts ?? [])])
  return [...asTheyAre, ...missing.filter((text) => !NEED_NO_ENTRY.test(text))]
}

/**
 * Loads the app anew in a language whose texts are 40 % longer than the English ones. Gives a look at what the screen
 * would show in English all the same. `answers` has all that the server has said, also what the phone has stored since.
 */
export async function lengthenTexts(page: Page, answers: () => string): Promise<() => Promise<string[]>> {
  const categories = JSON.stringify(byCategory(longer, ({ text, plural }) => entryKey(text, plural)))
  await page.route(
    (url) => url.pathname.includes(ENGLISH) && !url.search,
    (route) =>
      route.fulfill({
        contentType: 'text/javascript',
        body: `import record from '${new URL(route.request().url()).pathname}?as-built'
          const categories = ${categories}
          const missing = (window.missingTexts = new Set())
          const get = (category) =>
            new Proxy(categories[category] ?? {}, {
              get: (texts, key) => texts[key] ?? void missing.add(category + ': ' + key.split('-|-')[0]),
            })
          export default { ...record, categories: { get } }`,
      }),
  )
  await page.reload()
  return () => untranslatable(page, answers())
}

/** The text as it stands, or with longer words. */
export const inAnyLength = (text: string | RegExp): RegExp => {
  const source = typeof text === 'string' ? text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&') : text.source
  return new RegExp(source.replace(/\p{L}+/gu, '$&\\p{L}*'), 'u')
}

import { capitalised } from '@/i18n/capitalised'
import { lang, tKey } from '@/i18n/lang'

const codeIn = (ID: string) => /^[a-z]{2}/.exec(ID)?.[0]
const nameIn = (tag: string, code: string) => new Intl.DisplayNames(tag, { type: 'language' }).of(code)

/** The server names an article's languages in English; the browser knows them in every language. */
export function languageName({ ID, name }: { ID: string; name: string }): string {
  const code = codeIn(ID)
  const isPlain = code !== undefined && nameIn('en', code) === name
  return isPlain ? capitalised(nameIn(lang.tag(), code) ?? name) : tKey(name, 'handbook')
}

/** The same where only the ID is at hand. Empty for one that does not begin with the language's code. */
export function languageOf(ID: string): string {
  const code = codeIn(ID)
  return code ? capitalised(nameIn(lang.tag(), code) ?? '') : ''
}

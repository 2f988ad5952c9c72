import { capitalised } from '@/i18n/capitalised'
import { lang, tKey } from '@/i18n/lang'

const nameIn = (tag: string, code: string) => new Intl.DisplayNames(tag, { type: 'language' }).of(code)

/** The server names an article's languages in English; the browser knows them in every language. */
export function languageName({ ID, name }: { ID: string; name: string }): string {
  const [code] = /^[a-z]{2}/.exec(ID) ?? []
  const isPlain = code !== undefined && nameIn('en', code) === name
  return isPlain ? capitalised(nameIn(lang.tag(), code) ?? name) : tKey(name, 'handbook')
}

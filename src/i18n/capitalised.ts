import { activeLocale } from './activeLocale'

/** A text of the active language with its first letter in upper case; Georgian has no capital letters. */
export function capitalised(text: string): string {
  const { tag } = activeLocale.value
  return tag.startsWith('ka') ? text : text.charAt(0).toLocaleUpperCase(tag) + text.slice(1)
}

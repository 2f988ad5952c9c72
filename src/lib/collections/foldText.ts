/** Letters whose stroke or missing dot is part of them, so that no accent can be taken off. */
const PLAIN: Partial<Record<string, string>> = { ı: 'i', đ: 'd', ł: 'l', ø: 'o', ς: 'σ' }

/**
 * A text as search compares it: without case, width and the accents of Latin and Greek letters, which many
 * leave out. The marks of other scripts are vowels and tones, and stay.
 */
export function foldText(text: string): string {
  return text
    .normalize('NFKD')
    .replace(/([\p{sc=Latin}\p{sc=Greek}])\p{M}+/gu, '$1')
    .toLowerCase()
    .replace(/[ıđłøς]/g, (letter) => PLAIN[letter] ?? letter)
    .normalize('NFC')
}

/** Whether the text holds what somebody typed. */
export const holdsText = (text: string, typed: string): boolean =>
  foldText(text).includes(foldText(typed.trim()))

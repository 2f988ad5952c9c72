const HUES = [4, 28, 46, 96, 152, 178, 200, 222, 256, 288, 328]

/** The first letters of the first and the last word; remarks in brackets do not count. */
export function initialsOf(name: string): string {
  const letters = name
    .replace(/\(.*?\)/g, ' ')
    .split(/\s+/)
    .flatMap((word) => /[\p{L}\p{N}]\p{M}*/u.exec(word)?.[0] ?? [])
  return letters
    .filter((_, index) => index === 0 || index === letters.length - 1)
    .join('')
    .toUpperCase()
}

/** The same name always gets the same hue, so that people are recognised at a glance. */
export function hueOf(name: string): number {
  const hash = Array.from(name).reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 0)
  return HUES[hash % HUES.length] ?? 0
}

/** The text with its first character in upper case. */
export function ucfirst(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

/** A key of the server's, such as "createTime", as a member can read it: "Create time". */
export function keyInWords(key: string): string {
  const words = key.replace(/[_-]+/g, ' ').replace(/([a-z\d])([A-Z])/g, (_, end, start) => `${end} ${start}`)
  return ucfirst(words.toLowerCase())
}

function titleCase(text: string): string {
  return text.split(' ').map(ucfirst).join(' ')
}

/** For text that goes into markup. "&" stays, so that entities in stored texts keep their meaning. */
export function escapehtml(text: string): string {
  return text
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&apos;')
}

export function truncate(text: string, limit = 30): string {
  // A cut through an emoji would leave half of it behind.
  const head = text.slice(0, limit).replace(/[\uD800-\uDBFF]$/, '')
  return text.trim().length > limit ? `${head.trim()}...` : text
}

/** A short title for a web address: "https://www.my-hotel.example" gives "My Hotel". */
export function urlToTitle(address?: string | null): string {
  const bare = ['https', 'http', '://', 'www.'].reduce((rest, part) => rest.replace(part, ''), address ?? '')
  return titleCase(bare.replace(/\..*/s, '').replaceAll('-', ' '))
}

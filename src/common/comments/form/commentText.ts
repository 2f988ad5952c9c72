/** At most `limit` characters of markup, ending before a tag, entity or character that would be cut in two. */
export function cutMarkup(html: string, limit: number): string {
  if (limit <= 0 || html.length <= limit) return html
  return html
    .slice(0, limit)
    .replace(/<(?:[^>"]|"[^"]*")*(?:"[^"]*)?$/, '')
    .replace(/&#?\w*$|[\uD800-\uDBFF]$/, '')
}

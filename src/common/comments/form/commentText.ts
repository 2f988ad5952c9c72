/** Whether there is more than empty paragraphs and line breaks. */
export function hasCommentText(html: string): boolean {
  return html.replace(/<\/?p(\s[^>]*)?>|<br\s*\/?>|&nbsp;/g, '').trim() !== ''
}

/** At most `limit` characters of markup, ending before a tag, entity or character that would be cut in two. */
export function cutMarkup(html: string, limit: number): string {
  if (limit <= 0 || html.length <= limit) return html
  return html
    .slice(0, limit)
    .replace(/<(?:[^>"]|"[^"]*")*(?:"[^"]*)?$/, '')
    .replace(/&#?\w*$|[\uD800-\uDBFF]$/, '')
}

/** What has been written behind `sent` since. Where that has been changed as well, the text stays whole. */
export function writtenSince(sent: string, text: string): string {
  const start = sent.replace(/(<\/\w+>|<br>|&nbsp;|\s)*$/, '')
  if (!text.startsWith(start)) return text
  const rest = text.slice(start.length).replace(/^(<\/\w+>)+/, '')
  return rest.replace(/^(?=[^<].*<\/p>)/, '<p>')
}

/** A stored text, or "" for one that holds nothing but empty lines. */
export const filledText = (html: string): string =>
  html.replace(/<\/?(p|br)\b[^>]*>/gi, '').trim() ? html : ''

/**
 * Puts a template's text into a form that may hold the member's own by then, which goes on below it. The text of the
 * template before gives way.
 */
export function createTextMerger(): (present: string, ofTemplate: string) => string {
  let former = ''
  return (present, ofTemplate) => {
    const own = present.startsWith(former) ? present.slice(former.length) : present
    former = ofTemplate
    return ofTemplate + own
  }
}

/** A stored text, or "" for one that holds nothing but empty lines. */
export const filledText = (html: string): string =>
  html.replace(/<\/?(p|br)\b[^>]*>/gi, '').trim() ? html : ''

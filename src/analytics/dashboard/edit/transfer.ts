/** An emptied rich text field leaves these behind. */
const EMPTY_MARKUP = /<p[^>]*>|<\/p>|<br\s?\/?>/gi

export const isEmptyText = (text: string): boolean => !text.replace(EMPTY_MARKUP, '').trim()

/** The board in an exported text; undefined for a text that is none. */
export function parseBoard(text: string): unknown {
  try {
    const board: unknown = JSON.parse(text)
    return typeof board === 'object' && board !== null ? board : undefined
  } catch {
    return undefined
  }
}

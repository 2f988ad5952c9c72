/**
 * Describes a handbook entry by ID and name, optionally marked as an article.
 */
export interface HandbookEntry {
  ID: number
  name: string
  isArticle?: boolean
}

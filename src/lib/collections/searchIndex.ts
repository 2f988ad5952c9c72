import type { Options } from 'minisearch'
import { foldText } from './foldText'

export interface IndexRecord {
  id: string | number
  title: string
  body?: string
}

/** Chinese and Japanese put no blanks between words, so each of their characters counts as one. */
const WORD =
  /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]|(?:(?![\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}])[\p{L}\p{M}\p{N}])+/gu

/** How every index treats words. None is stemmed or dropped as a stop word: "An" and "The" are names too. */
function getAllSearchIndexLanguages() {
  return {
    tokenize: (text: string): string[] => text.normalize('NFKC').match(WORD) ?? [],
    processTerm: foldText,
  }
}

/** The options for `new MiniSearch(...)`. A match in the title outweighs one in the body tenfold. */
export function searchIndexDefaultConfig(): Options<IndexRecord> {
  return {
    idField: 'id',
    fields: ['title', 'body'],
    searchOptions: { boost: { title: 10 } },
    ...getAllSearchIndexLanguages(),
  }
}

import { handbookCategories } from '@/core/reference/handbookCategories'
import { isRecord, readEach, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { toArticle, type ArticleRecord, type WireArticle } from '../article/articleRecord'
import { toHandbooks, type Handbook, type WireHandbook } from './memberHandbooks'

interface WireCategory {
  ID: WireNumber
  itemType?: undefined
  name?: string | null
}

export interface HandbookAnswer extends PageAnswer {
  results?: WireList<WireCategory | (WireArticle & { itemType: string })>
  current?: { ID?: WireNumber; name?: string | null } | null
  isHelpZub?: WireFlag
  zubsWithHandbook?: WireList<WireHandbook>
  /** Why the one article that was asked for is not shown. */
  info?: string | null
}

/** A refusal, too, may name the handbooks that are open to the member. */
export const handbooksIn = (body: unknown): Handbook[] =>
  isHandbookAnswer(body) ? toHandbooks(body.zubsWithHandbook) : []

const isHandbookAnswer = (body: unknown): body is HandbookAnswer =>
  isRecord(body) && 'zubsWithHandbook' in body

/** A category, or the root of a zub's handbook. */
export interface CategoryEntry {
  /** Its ID and kind, as a selection names it: categories and articles share their IDs. */
  entryKey: string
  ID: number
  name: string
  isHandbook?: boolean
  article?: undefined
}

interface ArticleEntry {
  entryKey: string
  article: ArticleRecord
}

export type HandbookEntry = CategoryEntry | ArticleEntry

const toCategoryEntry = (ID: number, name: string): CategoryEntry => ({ entryKey: `${ID}category`, ID, name })

/** What lies in it, in a few words. Reactive: the tree may come after the entries. */
export const contentOf = ({ ID }: CategoryEntry): string =>
  (handbookCategories.find(ID)?.children ?? []).map(({ name }) => name).join(', ')

export function entriesOf({ results }: HandbookAnswer): HandbookEntry[] | undefined {
  if (!results) return undefined
  return readEach(results, (wire) =>
    wire.itemType === undefined
      ? toCategoryEntry(toNumber(wire.ID), wire.name ?? '')
      : { entryKey: `${wire.ID}article`, article: toArticle(wire) },
  )
}

/** A handbook among others opens like a category. */
export const toHandbookEntry = ({ rootID, name }: Handbook): HandbookEntry => ({
  ...toCategoryEntry(rootID, name),
  isHandbook: true,
})

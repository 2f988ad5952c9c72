import { handbookCategories } from '@/core/reference/handbookCategories'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type { PageAnswer } from '@/shell/list/paging/usePagedList'
import { toArticle, type ArticleRecord, type WireArticle } from '../article/articleRecord'

interface WireCategory {
  ID: WireNumber
  itemType?: undefined
  name?: string | null
}

export interface HandbookAnswer extends PageAnswer {
  results?: WireList<WireCategory | (WireArticle & { itemType: string })>
  current?: { ID?: WireNumber; name?: string | null } | null
  isHelpZub?: WireFlag
}

/** A category, or the root of a zub's handbook. */
export interface CategoryEntry {
  /** Categories and articles share their IDs. */
  entryKey: string
  ID: number
  name: string
  /** What lies in it, in a few words. */
  content: string
  article?: undefined
}

export interface ArticleEntry {
  entryKey: string
  article: ArticleRecord
}

export type HandbookEntry = CategoryEntry | ArticleEntry

function toCategoryEntry(ID: number, name: string): CategoryEntry {
  const children = handbookCategories.find(ID)?.children ?? []
  return { entryKey: `category${ID}`, ID, name, content: children.map((child) => child.name).join(', ') }
}

export function entriesOf({ results }: HandbookAnswer): HandbookEntry[] | undefined {
  if (!results) return undefined
  return toList(results).map((wire) =>
    wire.itemType === undefined
      ? toCategoryEntry(toNumber(wire.ID), wire.name ?? '')
      : { entryKey: `article${wire.ID}`, article: toArticle(wire) },
  )
}

interface Handbook {
  ID: number
  name: string
  rootID: number
}

/** The handbooks of the member's zubs, then those that every member may read. */
export function handbooksOfMember(): Handbook[] {
  const own = user
    .getSortedZubs()
    .filter(({ ID }) => user.hasProduct('handbook', ID))
    .map(({ ID, name, handbookRoot }) => ({
      ID,
      name,
      rootID: toNumber(handbookRoot?.ID ?? handbookCategories.get(ID)?.ID),
    }))
  const help = Object.values(zubs.getHelpZubs()).map(({ ID, name, handbookRoot }) => ({
    ID: toNumber(ID),
    name,
    rootID: toNumber(handbookRoot.ID),
  }))
  return [...own, ...help.filter(({ ID }) => !own.some((zub) => zub.ID === ID))].filter(
    ({ rootID }) => rootID,
  )
}

/** The start for a member of several zubs. */
export const zubEntries = (): HandbookEntry[] =>
  handbooksOfMember().map(({ rootID, name }) => toCategoryEntry(rootID, name))

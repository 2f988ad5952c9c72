/*
 * Reads one page of the member directory and turns the wire records into user records. The display
 * names of zubs and groups pass through beside them, since the server sends them in tables by ID.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { toUser, type UserRecord, type WireUser } from '@/core/members/records'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { readEach, type WireList } from '@/lib/wire'
import { upToDate } from '@/shell/items/itemChanges'

export interface DirectoryQuery {
  sortBy: string
  zubID: number | null
  groupID: number | null
  searchUser: string | null
}

/** Display records by ID. */
export type NameTable = Record<string, { name: string } | null> | null

export interface DirectoryAnswer {
  userListing?: WireList<WireUser>
  zubsInfo?: NameTable
  groupsInfo?: NameTable
}

/**
 * Either table may be missing or null, so readers have to allow for that.
 */
export interface DirectoryPage extends Pick<DirectoryAnswer, 'zubsInfo' | 'groupsInfo'> {
  members: UserRecord[]
}

/** The phone keeps the pages that were read last until the app ends: for the way back from a member. */
export function readDirectoryPage(query: DirectoryQuery, pageNumber: number): UpdatingPromise<DirectoryPage> {
  // The whole query is part of the key, so another sort or filter never meets pages kept for this
  // one. The text depends on the order of the fields, which queryOf keeps constant.
  const place = { name: `directory/${pageNumber}`, of: JSON.stringify(query), isPassing: true }
  const answers = ajax<DirectoryAnswer>('zub/userslisting', { place }).postc({ ...query, pageNumber })
  // Drops members for whom upToDate has nothing to give, measured from when this answer was asked
  // for. A page can thus hold fewer members than the server sent.
  const isThere = (member: UserRecord) =>
    upToDate(member, answers.askedAt(), { itemType: 'user', ID: member.ID }) !== undefined
  return answers.map((answer) => ({
    ...ensureHolds(answer, 'userListing'),
    members: readEach(answer.userListing, toUser).filter(isThere),
  }))
}

import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { toUser, type WireUser } from '@/core/members/records'
import { readEach, type WireList } from '@/lib/wire'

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

export async function readDirectoryPage(query: DirectoryQuery, pageNumber: number) {
  const answer = ensureHolds(
    await ajax<DirectoryAnswer>('zub/userslisting').post({ ...query, pageNumber }),
    'userListing',
  )
  return { ...answer, members: readEach(answer.userListing, toUser) }
}

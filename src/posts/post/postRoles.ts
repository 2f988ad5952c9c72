import {
  readEach,
  toNumber,
  toWords,
  type WireFields,
  type WireList,
  type WireNumber,
  type WireWords,
} from '@/lib/wire'

/** The kinds of post name the member, and what it is to the post, by different fields. */
export type WireRole = WireFields<'userID' | 'objID' | 'recipientID', WireNumber> &
  WireFields<'createTime' | 'readTime' | 'latestReadTime', WireNumber> &
  WireFields<'objType' | 'recipientType', string> &
  WireFields<'roles' | 'recipientRoles', WireWords>

/** What one member or group is to a post, in the form that the lists of people read. */
export interface PostRole {
  recipientID: number
  recipientType: string
  roles: string[]
  createTime: number
  readTime: number
  latestReadTime: number
}

export function toRoles(wire: WireList<WireRole> | undefined): PostRole[] {
  return readEach(wire, (entry) => ({
    recipientID: toNumber(entry.userID ?? entry.objID ?? entry.recipientID),
    recipientType: entry.recipientType ?? entry.objType ?? '',
    roles: toWords(entry.roles ?? entry.recipientRoles),
    createTime: toNumber(entry.createTime),
    readTime: toNumber(entry.readTime),
    latestReadTime: toNumber(entry.latestReadTime),
  }))
}

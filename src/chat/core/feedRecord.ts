import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'

/** One change of a group chat, told between its messages. */
export interface ChatFeedEntryRecord {
  /** Tells entries apart: the server's keys differ between a page and a signal. */
  key: string
  feedType: 'editedNameAndPhoto' | 'groupNameEdit' | 'groupPhotoEdit' | 'left' | 'added' | 'removed'
  /** Members came or went with a group, which `actionByID` then names. Otherwise that is a participant. */
  isByGroup: boolean
  actionByID: number
  /** The participants who were added or removed. */
  participants: number[]
  createTime: number
}

export interface WireFeedEntry {
  feedType: ChatFeedEntryRecord['feedType']
  actionBy?: string | null
  actionByID?: WireNumber | null
  participants?: WireList<WireNumber>
  createTime: WireNumber
  feedIDs?: WireList<WireNumber>
}

export function toFeedEntry(wire: WireFeedEntry): ChatFeedEntryRecord {
  const entry = {
    feedType: wire.feedType,
    isByGroup: wire.actionBy === 'group',
    actionByID: toNumber(wire.actionByID),
    participants: toList(wire.participants).map(toNumber),
    createTime: toNumber(wire.createTime),
  }
  return {
    key: [entry.createTime, entry.feedType, entry.actionByID, ...entry.participants].join('/'),
    ...entry,
  }
}

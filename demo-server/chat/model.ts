/** 1 is the chat manager, 2 the member. */
export type ChatRole = 1 | 2

export interface DemoParticipant {
  /** The membership in this one chat; not the user's ID. */
  ID: number
  userID: number
  role: ChatRole
  status: 'active' | 'left' | 'removed' | 'chatDeleted'
  /** The last entry that somebody who is no longer in the chat may see. */
  lastVisibleID?: number
  lastReadMessageID: number
  /** Unix seconds; 0 when not pinned. */
  pinTime: number
  isMarkedUnread: boolean
  hasNewMention: boolean
  hasNewReaction: boolean
}

export interface DemoMessage {
  ID: number
  participantID: number
  text: string
  createTime: number
  editTime?: number
  replyToID?: number
  filePoolID?: number
  trashByParticipantID?: number
  /** Reaction type by user ID. */
  reactions: Map<number, number>
}

export interface DemoFeedEntry {
  ID: number
  feedType: 'editedNameAndPhoto' | 'groupNameEdit' | 'groupPhotoEdit' | 'left' | 'added' | 'removed'
  actionBy: 'participant' | 'group'
  /** A participant's ID, or the group's. */
  actionByID: number
  participantIDs: number[]
  createTime: number
}

export interface DemoChat {
  ID: number
  zubID: number
  type: '1To1' | 'group'
  name: string
  createrID: number
  createTime: number
  photoPoolID?: number
  recipients: { userIDs: number[]; groupIDs: number[] }
  participants: DemoParticipant[]
  /** Oldest first, like the feed. */
  messages: DemoMessage[]
  feed: DemoFeedEntry[]
}

/** What each role may do, as the client is told. */
export const chatRights = {
  1: {
    role: 'manager',
    editChat: 'Y',
    addParticipant: 'Y',
    removeParticipant: 'Y',
    makeManager: 'Y',
    deleteForeignMessage: 'Y',
  },
  2: {
    role: 'member',
    editChat: 'N',
    addParticipant: 'N',
    removeParticipant: 'N',
    makeManager: 'N',
    deleteForeignMessage: 'N',
  },
} as const

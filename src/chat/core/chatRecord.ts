import { signedPath, type AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { userCore } from '@/core/session/userCore'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import { toGroupName } from './groupName'
import { asItStands } from './messageNews'
import { toMessage, type ChatMessageRecord, type WireMessage } from './messageRecord'
import {
  getEnrichedParticipants,
  isActive,
  toChatUser,
  toOwnPart,
  type ChatParticipant,
  type ChatUser,
  type WireChatUser,
  type WireParticipant,
} from './participants'

export type ChatType = '1To1' | 'group'

/** A chat as all chat screens hold it. */
export interface ChatRecord {
  ID: number
  chatType: ChatType
  zubID: number
  createrID: number
  createTime: number
  /** A group's name; may be empty. `chatNameOf` says what to show. */
  name: string
  imageUrl: string
  /** The group photo. */
  image?: AttachmentRecord
  /** The newest first. A list holds only the last one. */
  messages: ChatMessageRecord[]
  unreadMessagesCount: number
  /** At most twenty of them; `participantsCount` counts all. */
  participants: ChatParticipant[]
  participantsCount: number
  /** The member's own part. */
  currentParticipant: ChatParticipant
  /** The partner in a one-to-one chat. */
  otherUser?: ChatUser
  muted: boolean
}

export interface WireChat {
  ID: WireNumber
  chatType?: string | null
  zubID?: WireNumber | null
  createrID?: WireNumber | null
  createTime?: WireNumber | null
  name?: string | null
  imageUrl?: string | null
  attachements?: WireList<AttachmentRecord>
  messages?: WireList<WireMessage>
  unreadMessagesCount?: WireNumber | null
  participants?: WireList<WireParticipant>
  participantCount?: WireNumber | null
  currentParticipant?: WireParticipant | null
  /** The member's own status, where a list names it beside their part. */
  participantChatStatus?: string | null
  otherUser?: WireChatUser | [] | null
  muted?: WireFlag
}

/** Participants may come without their names, and a chat whose partner is gone without the partner. */
function partnerIn(wire: WireChat, others: readonly ChatParticipant[]): ChatUser | undefined {
  const [listed] = others
  if (listed?.name) return listed
  return wire.otherUser && 'ID' in wire.otherUser ? toChatUser(wire.otherUser) : listed
}

export function generateChatObject(wire: WireChat): ChatRecord {
  const userID = userCore.get().ID
  const participants = getEnrichedParticipants(toList(wire.participants))
  const others = participants.filter(({ ID }) => ID !== userID)
  const chatType = wire.chatType === 'group' ? 'group' : '1To1'
  return {
    ID: toNumber(wire.ID),
    chatType,
    zubID: toNumber(wire.zubID) || zubs.switchToZubId(toNumber(wire.ID)),
    createrID: toNumber(wire.createrID),
    createTime: toNumber(wire.createTime),
    name: toGroupName(wire.name),
    imageUrl: wire.imageUrl ?? '',
    image: toList(wire.attachements)[0],
    messages: toList(wire.messages).map(toMessage).map(asItStands),
    unreadMessagesCount: toNumber(wire.unreadMessagesCount),
    participants,
    participantsCount: toNumber(wire.participantCount) || participants.length,
    currentParticipant: {
      ...toOwnPart(userID, toList(wire.participants), wire.currentParticipant),
      ...(wire.participantChatStatus === 'chatDeleted' && { participantStatus: 'chatDeleted' }),
    },
    otherUser: chatType === '1To1' ? partnerIn(wire, others) : undefined,
    muted: toFlag(wire.muted),
  }
}

/** The member has deleted the chat for themselves. */
export const isChatDeleted = ({ currentParticipant }: ChatRecord): boolean =>
  currentParticipant.participantStatus === 'chatDeleted'

/** Whoever has left a group, or was removed, can only read it. */
export const mayWriteIn = ({ chatType, currentParticipant }: ChatRecord): boolean =>
  chatType !== 'group' || isActive(currentParticipant)

type Named = Pick<ChatRecord, 'chatType' | 'name' | 'otherUser'>

export function chatNameOf({ chatType, name, otherUser }: Named): string {
  return chatType === '1To1' ? (otherUser?.name ?? '') : name || t('Group Chat', 'chat')
}

/** For an avatar; nothing when there is no picture, so that initials or an icon stand in. */
export function chatImageOf({ chatType, image, imageUrl, otherUser }: ChatRecord): string | undefined {
  const address = chatType === '1To1' ? otherUser?.image : image ? signedPath(image) : imageUrl
  return address && !isStandIn(address) ? address : undefined
}

/** The server's pictures for "no picture". */
const isStandIn = (address: string) =>
  /(^|\/)(images\/(trans\.gif|user\/(fe)?male\.png)|img\/chat\/groupAvatar\.svg)/.test(address)

/** What has changed when somebody has come, gone or got another role. */
export const withParticipants = (
  { name, currentParticipant: own }: ChatRecord,
  { chatName, participants }: { chatName: string; participants: ChatParticipant[] },
): Partial<ChatRecord> => ({
  name: chatName || name,
  participants,
  participantsCount: participants.filter(isActive).length,
  // Whoever is added back may get a new part.
  currentParticipant: participants.find(({ ID }) => ID === own.ID) ?? own,
})

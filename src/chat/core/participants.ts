import { isRecord, toFlag, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'

type ParticipantStatus = 'active' | 'left' | 'removed' | 'recipientDeleted' | 'chatDeleted'

const MANAGER = 1

/** A member as the chat knows them. */
export interface ChatUser {
  ID: number
  name: string
  position: string
  department: string
  image: string
  homeZubID: number
}

/** A member's part in one chat. `ID` is the member, `participantID` the membership that messages and reads name. */
export interface ChatParticipant extends ChatUser {
  participantID: number
  /** Key into the table of chat rights: 1 for a chat manager, 2 for a member. */
  chatRightID: number
  participantStatus: ParticipantStatus
  isMuted: boolean
  /** 0 while the chat is not pinned. */
  pinChatTime: number
  /** The member has marked the chat as unread. */
  unreadChat: boolean
  hasNewMention: boolean
  hasNewReaction: boolean
}

export type WireChatUser = { ID: WireNumber } & Partial<
  Record<'name' | 'position' | 'department' | 'image', string | null> & Record<'homeZubID', WireNumber | null>
>

interface WireStanding {
  ID?: WireNumber
  chatRightID?: WireNumber | null
  participantStatus?: ParticipantStatus | null
  muteUntil?: WireNumber | null
  pinChatTime?: WireNumber | null
  unread?: string | null
}

export interface WireParticipant extends WireStanding {
  userID?: WireNumber | null
  hasNewMention?: WireFlag
  hasNewReaction?: WireFlag
  user?: WireChatUser | null
  /** Some answers keep the standing here. */
  info?: WireStanding | null
}

export function toChatUser(wire: WireChatUser): ChatUser {
  return {
    ID: toNumber(wire.ID),
    name: wire.name ?? '',
    position: wire.position ?? '',
    department: wire.department ?? '',
    image: wire.image ?? '',
    homeZubID: toNumber(wire.homeZubID),
  }
}

const standingOf = <Field extends keyof WireStanding>(wire: WireParticipant, field: Field) =>
  wire[field] ?? wire.info?.[field]

export function toParticipant(wire: WireParticipant): ChatParticipant {
  const read = <Field extends keyof WireStanding>(field: Field) => standingOf(wire, field)
  const pinChatTime = toNumber(read('pinChatTime'))
  return {
    ...toChatUser(wire.user ?? { ID: wire.userID ?? 0 }),
    participantID: toNumber(read('ID')),
    chatRightID: toNumber(read('chatRightID')),
    participantStatus: read('participantStatus') ?? 'active',
    isMuted: read('muteUntil') != null,
    // The server writes 1 for "not pinned any more".
    pinChatTime: pinChatTime > 1 ? pinChatTime : 0,
    unreadChat: read('unread') === 'Y',
    hasNewMention: toFlag(wire.hasNewMention),
    hasNewReaction: toFlag(wire.hasNewReaction),
  }
}

export const isActive = ({ participantStatus }: ChatParticipant) => participantStatus === 'active'
export const isChatManager = ({ chatRightID }: ChatParticipant) => chatRightID === MANAGER

/** One entry per member. Someone who left and was added again shows with the active participation. */
export function getEnrichedParticipants(list: readonly WireParticipant[]): ChatParticipant[] {
  const byMember = new Map<number, ChatParticipant>()
  for (const participant of list.filter(isRecord).map(toParticipant)) {
    const held = byMember.get(participant.ID)
    if (!held || !isActive(held)) byMember.set(participant.ID, participant)
  }
  return [...byMember.values()]
}

/**
 * The member's own part. Their role and pin are those of their entry in the chat's list; `own` has the rest, and these too
 * where the list lacks them: of a large group it names only a few.
 */
export function toOwnPart(
  userID: number,
  list: readonly WireParticipant[],
  own: WireParticipant | null | undefined,
): ChatParticipant {
  const listed = getEnrichedParticipants(list).find(({ ID }) => ID === userID)
  if (!own) return listed ?? toParticipant({ userID })
  const entry = list.find((wire) => listed && toNumber(standingOf(wire, 'ID')) === listed.participantID)
  const { chatRightID, pinChatTime } = toParticipant({
    chatRightID: (entry && standingOf(entry, 'chatRightID')) ?? standingOf(own, 'chatRightID'),
    pinChatTime: (entry && standingOf(entry, 'pinChatTime')) ?? standingOf(own, 'pinChatTime'),
  })
  return { ...toParticipant(own), ID: userID, chatRightID, pinChatTime }
}

/** By name, with the member's own entry first. */
export function sortChatParticipants(
  participants: readonly ChatParticipant[],
  ownParticipantID: number,
): ChatParticipant[] {
  const rank = ({ participantID }: ChatParticipant) => (participantID === ownParticipantID ? 0 : 1)
  return [...participants].sort(
    (a, b) => rank(a) - rank(b) || (a.name < b.name ? -1 : a.name > b.name ? 1 : 0),
  )
}

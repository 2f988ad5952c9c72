/*
 * Keeps one reactive record of a conversation with an outside guest and answers the view's
 * questions about it. Switching the mode stores whose IDs the messages arrive under, and hands any
 * details on to the same update that can also be called alone. The functions outside the factory
 * only read a record passed to them. The record is shallow, so a nested value has to be replaced
 * as a whole for the view to notice.
 */
import { shallowReactive } from 'vue'
import { toAbsolute } from '@/core/files/fileLinks'
import { t } from '@/i18n/lang'
import { toFlag, type WireFields, type WireFlag } from '@/lib/wire'
import { toCommentStatus, type CommentStatus, type WireCommentStatus } from './commentRecord'

/** A handover's `messengerInformation`. */
export interface MessengerInformation extends WireFields<
  'userName' | 'userPicture' | 'hotelName' | 'hotelPic' | 'deactivationReason',
  string
> {
  /** By comment ID. */
  commentStatus?: Record<string, WireCommentStatus | null> | null
  deactivateCommentBox?: WireFlag
}

/** The two sides of a conversation with an outside guest. */
export interface Messenger {
  facebookBotMode: boolean
  /** The member under whose ID the guest's messages arrive. */
  botUserID?: number
  botUserName?: string
  botUserImage?: string
  /** The member under whose ID the hotel's answers from outside the app arrive. */
  facebookHotelUser?: number
  homeName?: string
  homePicture?: string
  commentStatus?: Partial<Record<string, CommentStatus>>
  deactivateCommentBox?: boolean
  deactivationReason?: string
}

export function createMessenger() {
  const messenger = shallowReactive<Messenger>({ facebookBotMode: false })

  function updateMessengerInformation(info: MessengerInformation): void {
    const userPicture = info.userPicture ?? undefined
    messenger.botUserName = info.userName ?? undefined
    // Only an upload path is made absolute. Any other address, or none, is taken over as it is.
    messenger.botUserImage = userPicture?.startsWith('/uploads/') ? toAbsolute(userPicture) : userPicture
    // The hotel's name and picture outlast a handover that lacks them, while the guest's are
    // cleared by one.
    messenger.homeName = info.hotelName ?? messenger.homeName
    messenger.homePicture = info.hotelPic ?? messenger.homePicture
    // Built anew each time, so a status that is no longer sent disappears. Entries with null are
    // left out: of { 7: null, 8: status } only 8 remains.
    messenger.commentStatus = Object.fromEntries(
      Object.entries(info.commentStatus ?? {}).flatMap(([ID, status]) =>
        status ? [[ID, toCommentStatus(status)]] : [],
      ),
    )
    messenger.deactivateCommentBox = toFlag(info.deactivateCommentBox)
    messenger.deactivationReason = info.deactivationReason ?? undefined
  }

  function setEnableFacebookBotMode(
    on: boolean,
    botUserID?: number,
    info?: MessengerInformation,
    hotelUserID?: number,
  ): void {
    messenger.facebookBotMode = on
    // A call without this ID clears it, whereas the hotel's ID below keeps its former value.
    messenger.botUserID = botUserID
    messenger.facebookHotelUser = hotelUserID ?? messenger.facebookHotelUser
    if (info) updateMessengerInformation(info)
  }

  return { messenger, updateMessengerInformation, setEnableFacebookBotMode }
}

/** The heading of the conversation. The view draws the icon itself. */
export function chatBoxHeader({ botUserName = '' }: Messenger): string {
  // The icon's placeholder is filled with nothing, and `trim` takes away the space left beside it.
  return t('%icon Chat with %guestName', 'comments', { '%icon': '', '%guestName': botUserName }).trim()
}

export function deactivationText({ deactivationReason }: Messenger): string {
  // Just this one reason has a text of its own. Any other, and a missing one, gets the general
  // text.
  return deactivationReason === 'missing_page_messaging_subscriptions'
    ? t(
        'The last message of the guest is too long ago. Due to facebook policies it is currently not possible to answer. Please contact the guest directly on facebook.',
        'comments',
      )
    : t('Outgoing comments are currently disabled. Please contact our support.', 'comments')
}

/** Who stands behind a message that came from outside the app; undefined for a member's own. */
export function outsideAuthor(messenger: Messenger, createrID: number | false) {
  // The hotel's ID stays in the record after the mode is switched off. Without this check that
  // member's own comments would then appear under the hotel's name.
  if (!messenger.facebookBotMode) return undefined
  // The guest is tried first, and so wins if both IDs are the same. A `createrID` of false matches
  // neither, even while an ID is unset.
  if (createrID === messenger.botUserID) return { name: messenger.botUserName, image: messenger.botUserImage }
  if (createrID === messenger.facebookHotelUser)
    return { name: messenger.homeName, image: messenger.homePicture }
  return undefined
}

import type { WireFlag, WireList, WireNumber, WireRecord } from '@/lib/wire'
import type { ItemRef } from '@/shell/items/itemRef'
import type { WireRecipientSet } from '@/shell/recipients/recipientSet'
import type { AttachmentRecord } from '../attachments/attachmentRecord'

export type ImageType = 'predefined' | 'upload' | 'url'

export interface AnnouncementRecord {
  ID: WireNumber
  itemType: string
  itemID: WireNumber | ItemIdObject
  itemObj?: ItemRef &
    Pick<AnnouncedItem, 'title' | 'text' | 'currentVersion'> & {
      createrID: WireNumber
      createTime: WireNumber
      commentCount?: WireNumber
    }
  headline: string
  teaser?: string | null
  imgType: ImageType
  imgKey?: string | null
  predefinedImg?: WireRecord<{ url?: string | null }>
  /** Relative to the server for an upload, else as it was entered. */
  imgUrl?: string | null
  /** The file record of an uploaded picture comes first. `imgUrl` opens only with the signature from it. */
  attachements?: WireList<AttachmentRecord>
  /** "time" ends it at `expirationTime`; with any other word it stays until it is removed. */
  expiration: string
  expirationTime?: WireNumber | null
  /** Shown to all who may read the item, not only to its recipients. */
  showToAllAllowed?: WireFlag
}

export interface BackgroundTemplate {
  key: string
  url: string
  category: string
  category_translation: string
}

export type ItemIdObject = { ID: number } | { taskID?: number; dayID?: number }

/** A post, an article or an item of the task family, as far as the editor reads it. */
export interface AnnouncedItem {
  ID?: number
  taskID?: number
  dayID?: number
  zubID: number
  itemType?: string
  type?: string
  title?: string
  /** Markup. */
  text?: string
  /** An article's. */
  currentVersion?: { title: string; text: string }
  commentCount?: number
  /** Who it is for. */
  realRecipients?: WireRecipientSet
  recipientCount?: number
}

export const getItemIdObject = ({ ID, taskID, dayID }: AnnouncedItem): ItemIdObject =>
  ID ? { ID } : { taskID, dayID }

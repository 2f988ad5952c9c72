import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { isRecord, toNumber } from '@/lib/wire'
import type { ItemRef } from '@/shell/items/itemRef'

export interface LinkedEntry extends ItemRef {
  title: string
  stateString?: string
}

const textIn = (value: unknown) => (typeof value === 'string' ? value : undefined)

/** The item that a reference points at. Its role begins with its type: "repair/origin". */
function toEntry({ item, role, title }: AttachmentRecord): LinkedEntry {
  const fields = isRecord(item) ? item : {}
  return {
    itemType: textIn(fields.itemType) ?? textIn(fields.type) ?? role.split('/')[0],
    ID: toNumber(fields.ID ?? fields.itemID) || undefined,
    taskID: toNumber(fields.taskID) || undefined,
    dayID: toNumber(fields.dayID),
    title: textIn(fields.title) ?? title,
    stateString: textIn(fields.stateString),
  }
}

const withRole = (records: readonly AttachmentRecord[], part: string) =>
  records.filter(({ role }) => role.includes(part)).map(toEntry)

/** What a handover was made from, what was made from it, and the templates that are attached for more. */
export const linksOf = (records: readonly AttachmentRecord[]) => ({
  originTasks: withRole(records, '/origin'),
  followUpTasks: withRole(records, '/followUp'),
  templates: records.filter(({ role }) => role === 'template').map(toEntry),
})

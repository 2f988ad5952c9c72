import type { FollowUpOrigin } from '@/common/uploads/followUp'
import { isRecord, toNumber } from '@/lib/wire'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { mayCreate } from '@/shell/items/mayCreate'
import { keyOf, type TaskRecord } from '../../item/taskRecord'

export interface FollowUpTemplate {
  ID: number
  title: string
  /** The type of the items that are made from it. */
  type: string
}

const intentTypeOf = (type: string) => `create_${type.toLowerCase()}`

/** The templates attached to the item, as far as there is a form for their kind and the member may use it. */
export function followUpTemplates({ attachements, zubID }: TaskRecord): FollowUpTemplate[] {
  return attachements
    .filter(({ role }) => role === 'template')
    .map(({ ID, title, item }) => ({
      ID: toNumber(item?.ID ?? ID),
      title: item?.title ?? title,
      type: (item?.itemType ?? '').toUpperCase().replace('_TEMPLATE', ''),
    }))
    .filter(({ type }) => quivoraIntent.canHandle(intentTypeOf(type)) && mayCreate(type, zubID))
}

/** Opens the form with the template. The saved entry is linked and attached to the item. */
export function createForTemplate(item: TaskRecord, { ID, type }: FollowUpTemplate): void {
  const { zubID, shouldbe, taskGroupID, attachementPoolID } = item
  const key = keyOf(item)
  const followUpOf: FollowUpOrigin = {
    area: 'tasks',
    type: item.type,
    key,
    poolId: attachementPoolID,
    entryType: type,
  }
  const infos = {
    zubID,
    type,
    subject: isRecord(shouldbe) ? shouldbe : undefined,
    useTemplateID: ID,
    link: { linkNature: 'FOLLOWUP', ...key, taskGroupID },
    followUpOf,
  }
  quivoraIntent.handle(quivoraIntent.create(intentTypeOf(type), infos))
}

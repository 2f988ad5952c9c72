import { uploads } from '@/common/uploads/uploads'
import { isRecord, toNumber } from '@/lib/wire'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { mayCreate } from '@/shell/items/mayCreate'
import { announceChange } from '../../item/announceChange'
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

/** The form takes the detail's place, so nothing here may depend on a component. */
export async function createForTemplate(item: TaskRecord, { ID, type }: FollowUpTemplate): Promise<void> {
  const { zubID, shouldbe, taskGroupID, attachementPoolID } = item
  const key = keyOf(item)
  const link = { linkNature: 'FOLLOWUP', ...key, taskGroupID }
  const infos = { zubID, type, subject: isRecord(shouldbe) ? shouldbe : undefined, useTemplateID: ID, link }
  const intent = quivoraIntent.create(intentTypeOf(type), infos)
  quivoraIntent.handle(intent)

  const answer = await intent.promise.catch(() => undefined)
  if (!isRecord(answer) || !isRecord(answer.event)) return
  try {
    await uploads
      .getApi('tasks/attachement', { ...key, poolId: attachementPoolID })
      .addReference(answer.event, `${type}/followUp`, {
        hidden: true,
        directlyAddTo: { type: item.type, ...key },
      })
    announceChange(key)
  } catch (failure) {
    console.warn('The follow-up could not be attached to its origin', failure)
  }
}

import { errorHandler } from '@/core/errors/errorHandler'
import { serverWords } from '@/core/errors/serverWords'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { tKey } from '@/i18n/lang'
import { toFlag, type WireFlag, type WireList } from '@/lib/wire'
import type { FieldMeta, GenericFieldRecord } from '@/tasks/fields/fieldRecord'
import { hasValue, toGenericField, wireValueOf } from '@/tasks/fields/fieldValues'
import { htmlToText } from '@/ui/markup/inert'

/** One field of the form that a partner's action asks to be filled in. */
interface ApiActionFieldRecord {
  /** The partner's own key for it. */
  field?: string
  /** Set for a field whose value goes out with its settings. It is also its label. */
  name?: string
  type?: string
  optional?: WireFlag
  meta?: FieldMeta | null
  /** What the partner has filled in already; `result` is that of a plain field. A hidden field is sent back with it. */
  value?: unknown
  result?: unknown
}

/** What the partner who has written a handover can be asked to do. */
export interface ApiActionRecord {
  action: string
  name?: string
  fields: readonly ApiActionFieldRecord[]
}

export type WireApiAction = Omit<ApiActionRecord, 'fields'> & { fields?: WireList<ApiActionFieldRecord> }

/** A field as the form holds it. A plain one sends its value alone. */
export interface ApiField extends GenericFieldRecord {
  isPlain: boolean
}

export function fieldsOf({ fields }: ApiActionRecord, zubID: number): ApiField[] {
  return fields.flatMap(({ field, name, type, optional, meta, value, result }) => {
    const key = name ?? field
    if (!key) return []
    const wire = { name: key, type, optional, meta, value: value ?? result }
    return { ...toGenericField(wire, zubID), isPlain: !name }
  })
}

/** What stands in a field. A text of empty paragraphs is none, and neither is a number that was cleared. */
export function isFilled(field: ApiField): boolean {
  if (field.type === 'hidden') return true
  if (field.type === 'text' && typeof field.value === 'string') return htmlToText(field.value).trim() !== ''
  return hasValue(field) || (toFlag(field.meta.freetext) && Boolean(field.freetextValue))
}

/** The values by the names under which the partner expects them. Empty ones are left out. */
export function toActionFields(fields: readonly ApiField[]): Record<string, unknown> {
  const filled = fields.filter(isFilled)
  return Object.fromEntries(
    filled.map((field) => {
      const value = wireValueOf(field)
      return [field.name, field.isPlain ? value : { name: field.name, value, meta: field.meta }]
    }),
  )
}

/** A refusal says why, mostly in the partner's words. */
export function tellFailure(failure: unknown): void {
  const reason = serverWords(failure)
  errorHandler.errorMessage(failure, reason ? { text: tKey(reason, 'api') } : {})
}

/** Resolves once the partner has taken it. The job that it becomes shows with the next reading of the handover. */
export async function doAction(itemID: number, actionType: string, fields: object): Promise<void> {
  const body = { itemType: 'handover', itemID, actionType, fields }
  const answer = await ajax<{ jobID?: number | string }>('api/doAction').post(body).then(ensureSuccess)
  if (!answer.jobID) throw new Error('The action has started no job')
}

import { readEscalations } from '@/common/escalation/escalationSetting'
import type { TypeNodeRecord } from '@/core/reference/typeNode'
import { isSame } from '@/lib/collections/keepSame'
import { toFlag } from '@/lib/wire'
import { jsonToRecipients } from '@/shell/recipients/recipientSet'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import { toGenericField, withStoredValue } from '../../fields/fieldValues'
import type { TaskRecord } from '../../item/taskRecord'
import { VISIBILITY, type TaskFormRecord } from './formRecord'
import type { FormKind } from './kindTable'
import { escalationsOf, fieldDefaultsOf, inherited } from './typeDefaults'

export type TypeProposal = ReturnType<typeof proposalOf>
export type FieldDefaults = ReturnType<typeof fieldDefaultsOf>

/** What a type says of an item that a template or a colleague may have said as well. */
export function proposalOf(path: readonly TypeNodeRecord[], { isTask }: FormKind, zubID: number) {
  const read = { activeOnly: true, zubID }
  const recipients = inherited(path, 'defaultRecipients')
  const observers = inherited(path, 'defaultObservers')
  return {
    ...(recipients && {
      recipientList: jsonToRecipients(recipients, read),
      isForAll: toFlag(recipients.all),
    }),
    ...(observers && { observers: jsonToRecipients(observers, read) }),
    escalationSettings: readEscalations((!isTask && escalationsOf(path)) || [], zubID),
    fields: fieldDefaultsOf(path),
  }
}

/** Whom a stored item gets from its type where it names nobody. What is hidden is not shown to everybody. */
export function proposedPeople(
  { realRecipients, observers, isPublic }: TaskRecord,
  { recipientList = [], isForAll, observers: proposedObservers = [] }: TypeProposal,
): Partial<TaskFormRecord> {
  const { user = [], group = [], all } = realRecipients ?? {}
  const isForNobody = !all && !user.length && !group.length
  return {
    ...(!observers && { observers: proposedObservers }),
    ...(isForNobody && { recipientList }),
    ...(isForNobody && isForAll && isPublic === VISIBILITY.public && { public: VISIBILITY.everyone }),
  }
}

/** The fields of the kind's tool, with the tool's own defaults. */
export const toolFieldsOf = ({ tool }: FormKind, zubID: number): GenericFieldRecord[] =>
  tool?.additionalFields?.map((field) => toGenericField(field, zubID)) ?? []

/** The fields with the `next` defaults, where they still say what they were `declared` with, or the `former` defaults. */
export function withDefaults(
  fields: readonly GenericFieldRecord[],
  declared: readonly GenericFieldRecord[],
  former: FieldDefaults = {},
  next: FieldDefaults = {},
): GenericFieldRecord[] {
  return fields.map((field) => {
    const blank = declared.find(({ name }) => name === field.name) ?? field
    const filledBy = ({ [field.name]: value }: FieldDefaults) =>
      value === undefined ? blank : withStoredValue(blank, value)
    return isSame(field.value, filledBy(former).value) ? filledBy(next) : field
  })
}

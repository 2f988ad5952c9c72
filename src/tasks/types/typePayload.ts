/*
 * Turns a type's working copy into the body that the save endpoint gets. Each setting passes
 * through `own`, which lets a value through only if the type overrides its parent there. The body
 * then splits: tool trees send additional fields, the built-in trees a data type and a
 * description.
 */
import { recipientsToJson } from '@/shell/recipients/recipientSet'
import { hasValue, wireValueOf } from '../fields/fieldValues'
import type { Audience, FieldSetting, SettingName, TypeDraft } from './typeDraft'

const audienceBody = (audience?: Audience) =>
  audience ? recipientsToJson(audience.list, audience.all) : { user: [], groups: [] }

function fieldBody({ field, overwriteParent }: FieldSetting) {
  const { name, meta } = field
  // A tree field is always sent: an empty list makes it inherit, null is a choice of nothing.
  if (field.type === 'tree' && !(overwriteParent && hasValue(field))) {
    return { name, value: overwriteParent ? null : [], meta }
  }
  // An undefined result is dropped by the flatMap in typePayload, so the field is missing from the
  // body.
  if (!overwriteParent || field.value === null || field.value === '') return undefined
  return { name, value: field.type === 'number' ? Number(field.value) : wireValueOf(field), meta }
}

/** The body of a type's save; with a `key`, of a type in that tool tree. What is inherited goes as empty. */
export function typePayload(draft: TypeDraft, key?: string) {
  // Undefined stands for "inherited". An own empty text differs from it: description is '' in both
  // cases, but isDescriptionSet is true for the own one.
  const own = <Name extends SettingName>(name: Name) =>
    draft.overwriteParent[name] ? draft.settings[name] : undefined
  const options = own('options')
  // Null while the options are inherited; otherwise 1 gives true and 0 gives false.
  const flag = (name: keyof NonNullable<typeof options>) => (options ? options[name] === 1 : null)
  // An own list without levels stays an array, so useParentEscalations below becomes false and the
  // type stops the parent's levels. `toOthers` itself is not sent; when false, it empties the
  // other recipients.
  const escalationSettings = own('escalation')?.map(({ toOthers, otherRecipients, ...level }) => ({
    ...level,
    otherRecipients: recipientsToJson(toOthers === false ? [] : otherRecipients),
  }))

  const shared = {
    typeID: draft.typeID,
    name: draft.name.trim(),
    parentID: draft.parentID,
    recipients: audienceBody(own('recipients')),
    observer: audienceBody(own('observer')),
    dispatcher: audienceBody(own('dispatcher')),
    priority: own('priority') ?? null,
    public: own('public') ?? null,
    needsEvaluation: flag('needsEvaluation'),
    needsResult: flag('needsResult'),
    needsAcception: flag('needsAcception'),
    recipientEdit: flag('recipientEdit'),
    finishType: options?.finishType,
    notificationConfig: own('notificationConfig') ?? null,
    useParentEscalations: !escalationSettings,
    ...(draft.showNameOnChilds && { showNameOnChilds: true }),
  }

  // Here inherited escalations stay undefined, which JSON leaves out, whereas the built-in trees
  // send an empty list.
  if (key !== undefined) {
    const fields = draft.additionalFields.flatMap((setting) => fieldBody(setting) ?? [])
    const additionalFields = Object.fromEntries(fields.map((field) => [field.name, field]))
    return { ...shared, escalationSettings, key, additionalFields }
  }
  return {
    ...shared,
    escalationSettings: escalationSettings ?? [],
    recipientDiscard: flag('recipientDiscard'),
    dataTypeID: own('dataType')?.ID ?? null,
    description: own('defaultText') ?? '',
    isDescriptionSet: own('defaultText') !== undefined,
  }
}

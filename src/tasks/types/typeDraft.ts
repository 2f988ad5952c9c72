import { readEscalations, type EscalationSettingRecord } from '@/common/escalation/escalationSetting'
import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { StoredRecipients, TypeNodeRecord } from '@/core/reference/typeNode'
import { toFlag } from '@/lib/wire'
import { storedRecipients } from '@/shell/recipients/recipientSet'
import type { GenericFieldRecord, WireField } from '../fields/fieldRecord'
import { toGenericField, withStoredValue } from '../fields/fieldValues'

export interface Audience {
  list: Recipient[]
  all: boolean
}

/** The defaults that a type passes to new items. */
export interface TypeSettings {
  recipients: Audience
  observer: Audience
  dispatcher: Audience
  public: 'yes' | 'no'
  priority: string
  defaultText: string
  options: NonNullable<TypeNodeRecord['config']>
  notificationConfig: string[]
  escalation: EscalationSettingRecord[]
  dataType: { ID: number | null; name: string }
}

export type SettingName = keyof TypeSettings

export interface FieldSetting {
  field: GenericFieldRecord
  /** The parent's value; absent when it passes none down. */
  fromParent?: GenericFieldRecord
  overwriteParent: boolean
}

/** The working copy of a type. */
export interface TypeDraft {
  /** Absent for a new type. */
  typeID?: number
  /** 0 for a root. */
  parentID: number
  zubID: number
  name: string
  showNameOnChilds: boolean
  /** What the editors hold. A setting counts only while it is in `overwriteParent`. */
  settings: TypeSettings
  overwriteParent: Partial<Record<SettingName, boolean>>
  fromParents: Partial<TypeSettings>
  additionalFields: FieldSetting[]
}

/** What an item gets when no type on its path says otherwise. */
const fallbacks = (): TypeSettings => ({
  recipients: { list: [], all: false },
  observer: { list: [], all: false },
  dispatcher: { list: [], all: false },
  public: 'yes',
  priority: 'normal',
  defaultText: '',
  options: {
    needsAcception: 0,
    needsEvaluation: 0,
    needsResult: 0,
    recipientEdit: 0,
    recipientDiscard: 0,
    finishType: 1,
  },
  notificationConfig: [
    ...['commentCreater', 'commentSubscriber', 'commentRecipient'],
    ...['stateChangeCreater', 'stateChangeSubscriber', 'stateChangeRecipient'],
    ...['createSubscriber', 'createRecipient'],
  ],
  escalation: [],
  dataType: { ID: null, name: '' },
})

/** The settings that a node sets itself, as copies. */
function ownSettings(node: TypeNodeRecord): Partial<TypeSettings> {
  const { zubID, defaultRecipients, defaultObservers, dispatcher, isPublic, dataTypeID } = node
  const audience = (set: StoredRecipients) => ({
    list: storedRecipients(set, { zubID }),
    all: toFlag(set.all),
  })
  return {
    ...(defaultRecipients && { recipients: audience(defaultRecipients) }),
    ...(defaultObservers && { observer: audience(defaultObservers) }),
    ...(dispatcher && { dispatcher: audience(dispatcher) }),
    ...(isPublic !== null && { public: isPublic ? 'yes' : 'no' }),
    ...(node.priority && { priority: node.priority }),
    ...(node.isDescriptionSet && { defaultText: node.description ?? '' }),
    ...(node.config && { options: { ...node.config } }),
    ...(node.notificationConfig && { notificationConfig: [...node.notificationConfig] }),
    ...(!node.useParentEscalations && { escalation: readEscalations(node.escalationSettings ?? [], zubID) }),
    ...(dataTypeID && { dataType: { ID: dataTypeID, name: node.dataTypeName ?? '' } }),
  }
}

function inherit(ancestors: readonly TypeNodeRecord[]): Partial<TypeSettings> {
  return ancestors.map(ownSettings).reduce((above, below) => ({ ...above, ...below }), {})
}

function valueOn(
  node: TypeNodeRecord | undefined,
  field: GenericFieldRecord,
): GenericFieldRecord | undefined {
  const stored = node?.additionalFields?.[field.name] ?? ''
  return stored === '' || stored === '[]' ? undefined : withStoredValue(field, stored)
}

/** The working copy of `node` below `ancestors` (root first); without a node, of a new child of the last of them. */
export function buildDraft(
  ancestors: readonly TypeNodeRecord[],
  node: TypeNodeRecord | undefined,
  fields: readonly WireField[] = [],
): TypeDraft {
  const parent = ancestors.at(-1)
  const zubID = (node ?? parent)?.zubID ?? 0
  const own = node ? ownSettings(node) : {}
  return {
    typeID: node?.ID,
    parentID: parent?.ID ?? 0,
    zubID,
    name: node?.name ?? '',
    showNameOnChilds: node?.configOptions?.includes('showNameOnChilds') ?? false,
    settings: { ...fallbacks(), ...inherit(ancestors), ...own },
    overwriteParent: Object.fromEntries(Object.keys(own).map((name) => [name, true])),
    fromParents: inherit(ancestors),
    // Unlike the settings, a field's value comes down from the direct parent only.
    additionalFields: fields.map((wire) => {
      const empty = toGenericField({ ...wire, optional: true }, zubID)
      const [ownValue, fromParent] = [valueOn(node, empty), valueOn(parent, empty)]
      return { field: ownValue ?? fromParent ?? empty, fromParent, overwriteParent: ownValue !== undefined }
    }),
  }
}

export function draftOfPath(path: readonly TypeNodeRecord[], fields?: readonly WireField[]): TypeDraft {
  return buildDraft(path.slice(0, -1), path.at(-1), fields)
}

import { toFlag, toList, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import type { TreeNode } from './tree'

/** Members and groups as a tree node stores them. The server writes `groups`, the client `group`. */
export interface StoredRecipients {
  user?: WireNumber[]
  groups?: WireNumber[]
  group?: WireNumber[]
  all?: WireFlag
}

export interface StoredEscalation {
  escalationMinutes: WireNumber
  escalationType: string
  toCreator?: WireFlag
  toRecipients?: WireFlag
  toSubscribers?: WireFlag
  otherRecipients?: StoredRecipients | null
}

/** The five switches are 0 or 1; `finishType` is 0 for all, 1 for one, 2 for together. */
type TypeConfig<Value> = Record<
  'needsAcception' | 'recipientEdit' | 'recipientDiscard' | 'needsEvaluation' | 'needsResult' | 'finishType',
  Value
>

/** What a node leaves empty is inherited from its ancestors. */
interface InheritedFields {
  /** The kind of tree; on a zub's root only. */
  type?: string
  createTime?: WireNumber
  priority?: string | null
  notificationType?: string | null
  /** The names of the notification flags that are on. */
  notificationConfig?: string[] | null
  description?: string | null
  defaultRecipients?: StoredRecipients | null
  defaultObservers?: StoredRecipients | null
  dispatcher?: StoredRecipients | null
  escalationSettings?: StoredEscalation[] | null
  dataTypeName?: string | null
  configOptions?: string[] | null
  /** Default values of tool fields by name; `defaultText` is a default description. */
  additionalFields?: Record<string, string | number | null> | null
}

/** Whether items are public: 1 or 0, and -1 where that is not chosen. */
export const toVisibility = (value: WireFlag): number => (toNumber(value) === -1 ? -1 : Number(toFlag(value)))

export interface WireTypeFields extends InheritedFields {
  config?: Partial<TypeConfig<WireNumber | boolean | null>> | null
  isPublic?: WireFlag
  isDescriptionSet?: WireFlag
  useParentEscalations?: WireFlag
  dataTypeID?: WireNumber | null
}

export interface TypeFields extends InheritedFields {
  config: TypeConfig<number> | null
  /** 0 is a value of its own, "not public"; null inherits. */
  isPublic: number | null
  isDescriptionSet: boolean
  useParentEscalations: boolean
  dataTypeID: number | null
}

/** A node of a type or category tree, with the defaults that it passes to new items. */
export type TypeNodeRecord = TreeNode<TypeFields>

function readConfig(config: NonNullable<WireTypeFields['config']>): TypeConfig<number> {
  return {
    needsAcception: Number(toFlag(config.needsAcception)),
    recipientEdit: Number(toFlag(config.recipientEdit)),
    recipientDiscard: Number(toFlag(config.recipientDiscard)),
    needsEvaluation: Number(toFlag(config.needsEvaluation)),
    needsResult: Number(toFlag(config.needsResult)),
    finishType: toNumber(config.finishType ?? 1),
  }
}

/** A type that inherits is saved with an empty set, which must not hide its ancestors' when it comes back. */
function ownRecipients(set: StoredRecipients | null | undefined): StoredRecipients | null {
  const isSet =
    set && (toFlag(set.all) || [set.user, set.groups, set.group].some((IDs) => toList(IDs).length))
  return isSet ? set : null
}

const ownList = <Entry>(list: Entry[] | null | undefined) => list && toList(list)

export function readTypeFields(node: WireTypeFields): TypeFields {
  const escalationSettings = ownList(node.escalationSettings)
  const hasConfig = Object.values(node.config ?? {}).some((value) => value !== null)
  return {
    ...node,
    config: node.config && hasConfig ? readConfig(node.config) : null,
    defaultRecipients: ownRecipients(node.defaultRecipients),
    defaultObservers: ownRecipients(node.defaultObservers),
    dispatcher: ownRecipients(node.dispatcher),
    notificationConfig: ownList(node.notificationConfig),
    configOptions: ownList(node.configOptions),
    escalationSettings,
    // The server says "not public" with the text "0"; the number 0 means that nothing is set.
    isPublic: node.isPublic ? toVisibility(node.isPublic) : null,
    isDescriptionSet: toFlag(node.isDescriptionSet),
    useParentEscalations: toFlag(node.useParentEscalations ?? !escalationSettings?.length),
    dataTypeID: toNumber(node.dataTypeID) || null,
  }
}

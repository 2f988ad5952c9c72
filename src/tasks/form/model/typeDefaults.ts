import { isGroupRecord } from '@/common/pickers/recipients/recipientRef'
import type { TypeNodeRecord } from '@/core/reference/typeNode'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { t } from '@/i18n/lang'
import { recordOf } from '@/lib/collections/recordOf'
import { toFlag } from '@/lib/wire'
import { detailKindOf } from '../../detail/detailKind'
import { defaultNotifications, NOTIFICATION_FLAGS, VISIBILITY, type TaskFormRecord } from './formRecord'
import type { TypeTree } from './kindTable'

type Path = readonly TypeNodeRecord[]

/** From the zub's root down to the chosen node; the root alone for no choice or a typed one. */
export function typePath(tree: TypeTree | undefined, zubID: number, ID?: number | null): Path {
  const root = tree?.get(zubID)
  return (ID ? tree?.getPath(ID) : null) ?? (root ? [root] : [])
}

/** What the deepest node that says anything about it says. */
export function inherited<Field extends keyof TypeNodeRecord>(path: Path, field: Field) {
  return path.findLast((node) => node[field] != null && node[field] !== '')?.[field] ?? undefined
}

/** The fields of a new item that its type decides. */
export function optionsOf(path: Path) {
  const config = inherited(path, 'config')
  const flags = inherited(path, 'notificationConfig')
  return {
    needsAcception: config?.needsAcception !== 0,
    recipientEdit: config?.recipientEdit === 1,
    recipientDiscard: config?.recipientDiscard === 1,
    needsEval: config?.needsEvaluation === 1,
    needsResult: config?.needsResult === 1,
    taskType: (['all', 'one', 'coop'] as const)[config?.finishType ?? 1] ?? 'one',
    allowReopen: undefined,
    sendCreateNotification: (inherited(path, 'notificationType') ?? 'RECIPIENTS') === 'RECIPIENTS',
    public: inherited(path, 'isPublic') ?? VISIBILITY.unset,
    priority: inherited(path, 'priority') ?? 'normal',
    notificationConfig: flags
      ? recordOf(NOTIFICATION_FLAGS, (flag) => flags.includes(flag))
      : defaultNotifications(),
  } satisfies Partial<TaskFormRecord>
}

export function descriptionOf(path: Path): string | undefined {
  const node = path.findLast(({ description }) => description)
  return node?.isDescriptionSet ? (node.description ?? undefined) : undefined
}

export const escalationsOf = (path: Path) =>
  path.findLast((node) => node.escalationSettings && !node.useParentEscalations)?.escalationSettings

/** The default values of a tool's fields by name. `defaultText` is a description. */
export function fieldDefaultsOf(path: Path): Partial<Record<string, string | number>> {
  const pairs = path.flatMap((node) => Object.entries(node.additionalFields ?? {}))
  return Object.fromEntries(pairs.flatMap(([name, value]) => (value ? [[name, value] as const] : [])))
}

export function hasMoreThanOneRecipient(form: Pick<TaskFormRecord, 'public' | 'recipientList'>): boolean {
  const { recipientList } = form
  return form.public === VISIBILITY.everyone || recipientList.length > 1 || recipientList.some(isGroupRecord)
}

/** Of several recipients who need only one to do the work, one has to say "mine". */
export function acceptanceOf(form: TaskFormRecord, typeDemandsIt: boolean, tool?: TmToolRecord): boolean {
  if (form.taskType !== 'one') return typeDemandsIt
  if (typeDemandsIt) return form.needsAcception
  return hasMoreThanOneRecipient(form) && (!tool || toFlag(tool.useAcception))
}

/** What is wrong and where. A place alone says only what kind of item it is. */
export function automaticTitle(
  form: Pick<TaskFormRecord, 'type' | 'zubID' | 'category' | 'location'>,
): string {
  const [[category], [location]] = [form.category, form.location]
  const what = category?.shortName.replace('>', '|') ?? ''
  if (!location) return what
  const place = { '%1': location.shortName }
  return !what && form.type === 'GUEST'
    ? t('Guest request in %1', 'guestRequests', place)
    : t('%title in %1', 'guestRequests', { '%title': what || detailKindOf(form).title, ...place })
}

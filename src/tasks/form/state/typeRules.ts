import type { FormInput } from '@/common/form/formInput'
import { roomLocations } from '@/core/reference/roomLocations'
import { write } from '@/shell/form/mergeChanges'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import { treeChoicesOf } from '../../fields/fieldValues'
import { tmToolType } from '../../types/tmToolType'
import { entriesOf, type Entry } from '../model/entries'
import { newForm, VISIBILITY } from '../model/formRecord'
import { automaticTitle, descriptionOf, fieldDefaultsOf, optionsOf, typePath } from '../model/typeDefaults'
import {
  proposalOf,
  toolFieldsOf,
  withDefaults,
  type FieldDefaults,
  type TypeProposal,
} from '../model/typeProposal'
import { createDefaultText } from './defaultText'
import type { FormState } from './formState'
import type { RecipientRules } from './recipientRules'

export type TypeRules = ReturnType<typeof createTypeRules>

const nodeOf = (field?: GenericFieldRecord) => field && treeChoicesOf(field)[0]?.ID

/** What follows from the chosen category and location. It lies under what the member has entered. */
export function createTypeRules(
  { form, kind, path, params }: FormState,
  input: FormInput,
  recipients: RecipientRules,
) {
  const description = createDefaultText(form)

  const proposed = () => proposalOf(path.value, kind.value, form.zubID)

  /** Takes back what the `former` type alone has proposed, and fills in what the present one does. */
  function succeed(former: Partial<TypeProposal>): void {
    const next = proposed()
    const isOpen = (name: 'recipientList' | 'observers' | 'escalationSettings') =>
      !form[name].length || write(form[name]) === write(former[name])
    if (!form.notOverwriteEscalation && isOpen('escalationSettings'))
      form.escalationSettings = next.escalationSettings
    if (kind.value.tool) takeFieldDefaults(former.fields, next.fields)
    if (params.edit) return
    if (!kind.value.isTask) Object.assign(form, optionsOf(path.value))
    if (isOpen('observers')) form.observers = next.observers
    if (!isOpen('recipientList')) return
    form.recipientList = next.recipientList
    if (next.isForAll) form.public = VISIBILITY.everyone
    else if (former.isForAll && form.public === VISIBILITY.everyone)
      form.public = newForm(form.type, form.zubID).public
  }

  function takeFieldDefaults(former: FieldDefaults | undefined, next: FieldDefaults): void {
    const declared = toolFieldsOf(kind.value, form.zubID)
    form.additionalFields = withDefaults(form.additionalFields, declared, former, next)
  }

  function followDescription(): void {
    const { isTask, tool } = kind.value
    const text = params.edit || isTask ? undefined : descriptionOf(path.value)
    if (tool) void description.change(String(fieldDefaultsOf(path.value).defaultText ?? text ?? ''))
    else if (!params.edit && !isTask) void description.change(text ?? '')
  }

  /** Changes category or location. The title follows, unless somebody has written another one. */
  function place(change: () => unknown): void {
    const isFollowing = !kind.value.isTask && ['', automaticTitle(form)].includes(form.headline)
    change()
    if (isFollowing) input.fill(() => (form.headline = automaticTitle(form)))
  }

  function follow(former: Partial<TypeProposal>): void {
    input.fill(() => succeed(former))
    recipients.settleAcceptance()
  }

  const setLocation = (entries: Entry[]): void => place(() => (form.location = entries))

  return {
    /** Puts in where the item belongs. The member may have chosen that already. */
    preset(change: () => unknown): void {
      place(() => input.fill(change))
      follow({})
      input.fill(() => {
        followDescription()
        description.fill(String(fieldDefaultsOf(path.value).defaultText ?? ''))
      })
    },

    /** Puts in what a template leaves to its category. */
    complete: () => succeed({}),

    setCategory: (entries: Entry[]): void => {
      const former = proposed()
      const isSameNode = entries[0]?.ID === form.category[0]?.ID
      place(() => (form.category = entries))
      if (isSameNode) return
      followDescription()
      follow(former)
    },

    setLocation,

    /** An asset brings its place along, if the tree knows that. */
    setAsset: (asset: { ID: number; name: string; locationID?: number } | null): void => {
      form.asset = asset
      const place = entriesOf(roomLocations, asset?.locationID)
      if (place.length) setLocation(place)
    },

    /** The node that is chosen in a tree field has defaults of its own. */
    setToolFields: (fields: GenericFieldRecord[]): void => {
      const before = form.additionalFields
      form.additionalFields = fields
      const place = fields.findIndex((field, index) => nodeOf(field) !== nodeOf(before[index]))
      const { key } = fields[place]?.meta ?? {}
      if (!key) return
      const defaultsOf = ({ [place]: field }: GenericFieldRecord[]) =>
        fieldDefaultsOf(typePath(tmToolType.forKey(key), form.zubID, nodeOf(field)))
      input.fill(() => takeFieldDefaults(defaultsOf(before), defaultsOf(fields)))
    },
  }
}

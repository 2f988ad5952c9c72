import type { FormInput } from '@/common/form/formInput'
import { isGivenAsHidden } from '@/common/pickers/recipients/allMembers'
import { roomLocations } from '@/core/reference/roomLocations'
import { toFlag, toNumber } from '@/lib/wire'
import { write } from '@/common/sending/mergeChanges'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import { treeChoicesOf } from '../../fields/fieldValues'
import { tmToolType } from '../../types/tmToolType'
import { entriesOf, type Entry } from '../model/entries'
import { newForm, VISIBILITY, type TaskFormRecord } from '../model/formRecord'
import {
  acceptanceOf,
  automaticTitle,
  descriptionOf,
  fieldDefaultsOf,
  optionsOf,
  typePath,
} from '../model/typeDefaults'
import {
  proposalOf,
  toolFieldsOf,
  withDefaults,
  type FieldDefaults,
  type TypeProposal,
} from '../model/typeProposal'
import { createDefaultText } from './defaultText'
import type { FormState } from './formState'

const nodeOf = (field?: GenericFieldRecord) => field && treeChoicesOf(field)[0]?.ID

/** What follows from the chosen category and location. It lies under what the member has entered. */
export function createTypeRules({ form, kind, path, params, demands }: FormState, input: FormInput) {
  const description = createDefaultText(form)
  /** A stored item says itself whether it has to be accepted. */
  let hasAcceptance = params.edit !== undefined

  const proposed = () => proposalOf(path.value, kind.value, form.zubID)
  /** What the types before have proposed. One that names nobody leaves whom the one before it has named. */
  let former: Partial<TypeProposal> = {}

  /** The type keeps its items to those involved. */
  const isTypeHidden = () => !kind.value.isTask && optionsOf(path.value).public === VISIBILITY.private

  /** Takes back what the `former` types alone have proposed, and fills in what the present one does. */
  function succeed(): void {
    const next = proposed()
    const isOpen = (name: 'recipientList' | 'observers' | 'escalationSettings') =>
      !form[name].length || write(form[name]) === write(former[name])
    if (!form.notOverwriteEscalation && isOpen('escalationSettings'))
      form.escalationSettings = next.escalationSettings
    if (kind.value.tool) takeFieldDefaults(former.fields, next.fields)
    if (params.edit) {
      // With the type it is closed, as a new one is, but never opened further than it was.
      form.public = isTypeHidden() ? VISIBILITY.private : toNumber(input.before('public'))
      return
    }
    if (!kind.value.isTask) Object.assign(form, optionsOf(path.value))
    if (next.observers && isOpen('observers')) form.observers = next.observers
    if (!next.recipientList || !isOpen('recipientList')) return
    form.recipientList = next.recipientList
    const isHidden = kind.value.isTask && form.public === VISIBILITY.private
    if (next.isForAll && !isHidden) form.public = VISIBILITY.everyone
    else if (former.isForAll && form.public === VISIBILITY.everyone)
      form.public = newForm(form.type, form.zubID).public
  }

  function takeFieldDefaults(former: FieldDefaults | undefined, next: FieldDefaults): void {
    const declared = toolFieldsOf(kind.value, form.zubID)
    form.additionalFields = withDefaults(form.additionalFields, declared, former, next)
  }

  function followDescription(): void {
    const { isTask, tool } = kind.value
    if (isTask || (params.edit && !tool)) return
    const text = params.edit ? undefined : descriptionOf(path.value)
    void description.change(String((tool && fieldDefaultsOf(path.value).defaultText) ?? text ?? ''))
  }

  /** Changes category or location. The title follows, unless somebody has written another one. */
  function place(change: () => unknown): void {
    const isFollowing = !kind.value.isTask && ['', automaticTitle(form)].includes(form.headline)
    change()
    if (isFollowing) input.fill(() => (form.headline = automaticTitle(form)))
  }

  function settleAcceptance(): void {
    const { isTask, tool } = kind.value
    const isDemanded = !isTask && optionsOf(path.value).needsAcception
    if (!hasAcceptance) input.fill(() => (form.needsAcception = acceptanceOf(form, isDemanded, tool)))
  }

  function follow(): void {
    input.fill(succeed)
    settleAcceptance()
  }

  const setLocation = (entries: Entry[]): void => place(() => (form.location = entries))

  return {
    /** Puts in where the item belongs. The member may have chosen that already. */
    preset(change: () => unknown): void {
      place(() => input.fill(change))
      follow()
      // Without the category that the hotel asks for, nothing is known of the item yet.
      const isUnknown = !form.category[0]?.ID && toFlag(demands.value.formSettings?.categoryRequired)
      input.fill(() => {
        followDescription()
        if (!isUnknown) description.fill(String(fieldDefaultsOf(path.value).defaultText ?? ''))
      })
    },

    /** Puts in what a stored item leaves to its category, as templates do. */
    complete(): void {
      hasAcceptance = true
      former = {}
      if (!params.edit) succeed()
    },

    /** Whether the type, a template or the stored item keeps it to those involved. Its recipients may still be all members. */
    isHidden: (): boolean => isGivenAsHidden(input) || isTypeHidden(),

    /** Says who the item is for, who may read it, or how many have to do it. */
    setReach: (reach: Partial<Pick<TaskFormRecord, 'recipientList' | 'public' | 'taskType'>>): void => {
      Object.assign(form, reach)
      settleAcceptance()
    },

    setCategory: (entries: Entry[]): void => {
      former = { ...former, ...proposed() }
      const isSameNode = entries[0]?.ID === form.category[0]?.ID
      place(() => (form.category = entries))
      if (isSameNode) return
      followDescription()
      follow()
    },

    setLocation,

    /** An asset proposes its place, if the tree knows that. One that was chosen, or described in words, stays. */
    setAsset: (asset: { ID: number; name: string; locationID?: number } | null): void => {
      const isOpen = write(form.location) === write(entriesOf(roomLocations, form.asset?.placeID))
      const placeID = isOpen ? asset?.locationID : undefined
      form.asset = asset && { ID: asset.ID, name: asset.name, placeID }
      if (isOpen) setLocation(entriesOf(roomLocations, placeID))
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

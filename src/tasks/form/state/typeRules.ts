import { readEscalations } from '@/common/escalation/escalationSetting'
import { roomLocations } from '@/core/reference/roomLocations'
import type { TypeNodeRecord } from '@/core/reference/typeNode'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import { treeChoicesOf, withStoredValue } from '../../fields/fieldValues'
import { tmToolType } from '../../types/tmToolType'
import { entriesOf, type Entry } from '../model/entries'
import {
  automaticTitle,
  descriptionOf,
  escalationsOf,
  fieldDefaultsOf,
  typePath,
} from '../model/typeDefaults'
import { createDefaultText } from './defaultText'
import type { FormState } from './formState'
import type { RecipientRules } from './recipientRules'

export type TypeRules = ReturnType<typeof createTypeRules>

const nodeOf = (field?: GenericFieldRecord) => field && treeChoicesOf(field)[0]?.ID

/** What follows from the chosen category and location. */
export function createTypeRules({ form, kind, path, params }: FormState, recipients: RecipientRules) {
  const description = createDefaultText(form)

  function followTitle(): void {
    if (kind.value.isTask || (form.headline && !form.autoTitle)) return
    form.headline = automaticTitle(form)
    form.autoTitle = form.headline !== ''
  }

  function takeFieldDefaults(from: readonly TypeNodeRecord[] = path.value): void {
    const defaults = fieldDefaultsOf(from)
    if (defaults.defaultText) description.fill(String(defaults.defaultText))
    form.additionalFields = form.additionalFields.map((field) =>
      field.name in defaults ? withStoredValue(field, defaults[field.name]) : field,
    )
  }

  function followDescription(): void {
    const { isTask, tool } = kind.value
    const text = recipients.followsType() && !isTask ? descriptionOf(path.value) : undefined
    if (tool) void description.change(String(fieldDefaultsOf(path.value).defaultText ?? text ?? ''))
    else if (recipients.followsType() && !isTask) void description.change(text ?? '')
  }

  function followEscalations(): void {
    const stored = escalationsOf(path.value)
    if (stored && !kind.value.isTask && !form.notOverwriteEscalation)
      form.escalationSettings = readEscalations(stored, form.zubID)
  }

  function setCategory(entries: Entry[]): void {
    const isSameNode = entries[0]?.ID === form.category[0]?.ID
    form.category = entries
    if (isSameNode) followTitle()
    else followCategory()
  }

  function followCategory(): void {
    followTitle()
    followDescription()
    if (kind.value.tool) takeFieldDefaults()
    if (!params.edit) recipients.followType()
    followEscalations()
  }

  function setLocation(entries: Entry[]): void {
    form.location = entries
    followTitle()
  }

  return {
    followCategory,
    takeFieldDefaults,
    setCategory,
    setLocation,

    setHeadline: (text: string): void => {
      form.headline = text
      form.autoTitle = false
    },

    /** An asset brings its place along, if the tree knows that. */
    setAsset: (asset: { ID: number; name: string; locationID?: number } | null): void => {
      form.asset = asset
      const place = entriesOf(roomLocations, asset?.locationID)
      if (place.length) setLocation(place)
    },

    /** The node that is chosen in a tree field has defaults of its own. */
    setToolFields: (fields: GenericFieldRecord[]): void => {
      const moved = fields.find((field, index) => nodeOf(field) !== nodeOf(form.additionalFields[index]))
      form.additionalFields = fields
      if (moved?.meta.key)
        takeFieldDefaults(typePath(tmToolType.forKey(moved.meta.key), form.zubID, nodeOf(moved)))
    },
  }
}

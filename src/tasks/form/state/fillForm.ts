import { assetManagementApi } from '@/common/assets/assetManagementApi'
import type { FormInput } from '@/common/form/formInput'
import type { Filling } from '@/common/form/formRecord'
import { keepReach } from '@/common/form/ownInput'
import { createTextMerger } from '@/common/form/templateText'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { errorHandler } from '@/core/errors/errorHandler'
import { roomLocations } from '@/core/reference/roomLocations'
import { taskCategories } from '@/core/reference/typeTrees'
import { rights } from '@/core/rights/rights'
import { recordOf } from '@/lib/collections/recordOf'
import { toFlag } from '@/lib/wire'
import { toGenericField, withStoredValue } from '../../fields/fieldValues'
import type { TaskRecord } from '../../item/taskRecord'
import type { TaskDetail } from '../../item/tasksApi'
import {
  applyItem,
  applyTemplateOptions,
  isFromTemplate,
  storedEntries,
  storedKindOf,
  templateEntries,
} from '../model/applyItem'
import { entriesOf, loadTreeOf } from '../model/entries'
import type { TaskFormRecord } from '../model/formRecord'
import { SCHEDULE_FIELDS } from '../model/schedule'
import { kindOf, type FormKind } from '../model/kindTable'
import { automaticTitle } from '../model/typeDefaults'
import type { FormAttachments } from './formAttachments'
import { toolOf, type FormState } from './formState'
import type { RecipientRules } from './recipientRules'
import type { TypeRules } from './typeRules'

interface Parts {
  recipients: RecipientRules
  types: TypeRules
  attachments: FormAttachments
  input: FormInput
}

/** A tree that cannot be read leaves its field as it is. */
const whenTreesSettle = ({ tree }: FormKind) =>
  Promise.allSettled([tree?.load(), roomLocations.load(), rights.promise])

/** The two ways in which the form gets its first values: presets and defaults, or a stored item. */
export function createFormFiller(state: FormState, { recipients, types, attachments, input }: Parts) {
  const { form, kind, params, demands } = state
  const toolFields = () =>
    kind.value.tool?.additionalFields?.map((field) => toGenericField(field, form.zubID)) ?? []
  const defaultCategoryID = () =>
    kind.value.isTask ? taskCategories.getDefaultCategory(form.zubID) : undefined

  /** The asset that the form was opened for, until its name is known. A save does not wait for that. */
  let awaitedAsset: TaskFormRecord['asset'] = null

  async function presetAsset(assetID: number): Promise<void> {
    awaitedAsset = { ID: assetID, name: '' }
    const asset = await assetManagementApi.getAssetDetail(assetID).finally(() => (awaitedAsset = null))
    input.fill(() => (form.asset ??= { ID: asset.ID, name: asset.name }))
  }

  /** The member may be quicker than the trees, and what they have chosen stays. */
  async function startNew(): Promise<void> {
    if (!form.additionalFields.length) input.fill(() => (form.additionalFields = toolFields()))
    if (params.assetID && !form.asset) presetAsset(params.assetID).catch(errorHandler.errorMessage)
    await whenTreesSettle(kind.value)
    await Promise.all([
      loadTreeOf(params.locationID, roomLocations),
      loadTreeOf(params.categoryID, kind.value.tree),
    ])
    input.fill(presetPlace)
  }

  function presetPlace(): void {
    const takesDefault = !toFlag(demands.value.formSettings?.categoryRequired)
    const categoryID = params.categoryID ?? (takesDefault ? defaultCategoryID() : undefined)
    if (!form.location.length)
      form.location = entriesOf(roomLocations, params.locationID, params.locExtra, params.locName)
    if (!form.category.length) form.category = entriesOf(kind.value.tree, categoryID, params.catExtra)
    types.followCategory()
    if (categoryID) types.takeFieldDefaults()
  }

  /** A template gives way to what the address has preset, and leaves the zub's default category open. */
  function placeItem(item: TaskRecord): void {
    const { categoryID, category, catExtra, locationID, location, locExtra } = item
    const ID = !params.edit && categoryID === defaultCategoryID() ? 0 : categoryID
    const read = isFromTemplate(item, params.edit?.editMode ?? false) ? templateEntries : storedEntries
    if ((categoryID || catExtra) && !params.categoryID)
      form.category = read(kind.value.tree, { ID, name: category, extra: catExtra }, form.zubID)
    if ((locationID || locExtra) && !params.locationID)
      form.location = read(roomLocations, { ID: locationID, name: location, extra: locExtra }, form.zubID)
  }

  /** Reads the trees that `apply` needs for the item. */
  async function prepareFor(item: TaskRecord): Promise<void> {
    const type = storedKindOf(item)
    await whenTreesSettle(kindOf(type, toolOf(type, item.zubID, params.toolName)))
  }

  function applyFields(detail: TaskDetail, item: TaskRecord, record?: TemplateRecord): void {
    Object.assign(
      form,
      applyItem({ ...detail, event: item }, params.edit?.editMode ?? false),
      record && applyTemplateOptions(record.options),
    )
    placeItem(item)
    form.autoTitle = !item.title || item.title === automaticTitle(form)
    form.additionalFields = toolFields().map((field) =>
      withStoredValue(field, item.additionalFields?.[field.name]),
    )
  }

  /** `record` is the template or the draft whose hidden item this is. */
  function apply(detail: TaskDetail, record?: TemplateRecord): void {
    const isDraft = detail.event.isDraft || toFlag(record?.options.isDraft)
    const item = { ...detail.event, isDraft, ...(record?.transfer && { zubID: form.zubID }) }
    attachments.adopt(item, record?.transfer)
    applyFields(detail, item, record)
    if (toFlag(record?.options.createEmptyChecklist)) attachments.setHasChecklist(true)
    recipients.keepOptions()
    if (!params.edit) recipients.followType()
  }

  /** Takes over what has become of the edited item since it was read. */
  function catchUp(detail: TaskDetail, filling: 'now' | 'behind'): void {
    input.fill(() => attachments.catchUp(detail.event))
    if (filling === 'behind') return
    const mine = { ...form }
    applyFields(detail, detail.event)
    // Those of its type are stored, and read, by themselves.
    const { customFields: _, ...now } = form
    Object.assign(form, mine)
    input.catchUp(form, now, SCHEDULE_FIELDS)
  }

  const mergeText = createTextMerger()

  /**
   * For a template, which may find the member's input in the form. Their description goes on below the template's,
   * and the rest gives way only to a template that they have chosen since.
   */
  function applyOverInput(detail: TaskDetail, record: TemplateRecord, filling: Filling): void {
    const { headline, body } = form
    const own = filling === 'given' ? input.own(form) : {}
    // Half of the member's schedule and half of the template's would be neither.
    if (SCHEDULE_FIELDS.some((name) => name in own))
      Object.assign(
        own,
        recordOf(SCHEDULE_FIELDS, (name) => form[name]),
      )
    apply(detail, record)
    Object.assign(form, own)
    keepReach(form, own)
    form.body = mergeText(body, form.body)
    if (headline && filling === 'given') form.headline = headline
  }

  return {
    startNew,
    readTrees: () => whenTreesSettle(kind.value),
    prepareFor,
    apply,
    catchUp,
    applyOverInput,
    awaitedAsset: () => awaitedAsset,
  }
}

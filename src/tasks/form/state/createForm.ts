/*
 * Builds one task form from its parts: reactive state, attachments, input tracking, type rules and
 * schedule rules, all working on the same `form` object. The result also carries a filler with two
 * ways to the first values. A new form runs `startNew`, which writes the presets itself. A stored
 * item goes through `readTrees`, then `fieldsOf`, which only computes values and leaves writing
 * them to the caller, and `adopt`, which takes over files and checklist. Several callbacks handed
 * over here use constants declared further down, so they may run only once `createForm` has got
 * past those declarations.
 */
import { assetManagementApi } from '@/common/assets/assetManagementApi'
import { createFormInput } from '@/common/form/formInput'
import { settleReach } from '@/common/pickers/recipients/allMembers'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { errorHandler } from '@/core/errors/errorHandler'
import { roomLocations } from '@/core/reference/roomLocations'
import { taskCategories } from '@/core/reference/typeTrees'
import { rights } from '@/core/rights/rights'
import { hasPassed } from '@/lib/dates/stamps'
import { toFlag, toNumber } from '@/lib/wire'
import { withStoredValue } from '../../fields/fieldValues'
import type { TaskRecord } from '../../item/taskRecord'
import type { TaskDetail } from '../../item/tasksApi'
import {
  applyItem,
  applyTemplateOptions,
  isFromTemplate,
  proposedBy,
  proposedSchedule,
  storedEntries,
  storedKindOf,
  templateEntries,
} from '../model/applyItem'
import { entriesOf, loadTreeOf } from '../model/entries'
import type { TaskFormRecord } from '../model/formRecord'
import { taskInWords } from '../model/inWords'
import { kindOf, type FormKind } from '../model/kindTable'
import { SCHEDULE_FIELDS } from '../model/schedule'
import { typePath } from '../model/typeDefaults'
import { proposalOf, proposedPeople, toolFieldsOf } from '../model/typeProposal'
import { createFormAttachments } from './formAttachments'
import type { FormParams } from './formParams'
import { createFormState, enforceRights, toolOf } from './formState'
import { createScheduleRules } from './scheduleRules'
import { createTypeRules } from './typeRules'

/** A tree that cannot be read leaves its field as it is. */
const whenTreesSettle = ({ tree }: FormKind) =>
  Promise.allSettled([tree?.load(), roomLocations.load(), rights.promise])

/** The model with the transitions that keep it consistent, and what fills it. It knows nothing of the screen. */
export function createForm(params: FormParams) {
  const state = createFormState(params)
  const { form, kind, demands } = state
  // Comes before `input`, which needs its upload API, contents and part. The arrow function defers
  // the reading of `input`, which does not exist yet at this point; calling it during construction
  // would throw.
  const attachments = createFormAttachments(state, () => input.hasChanged('checklist'))
  const { uploadApi, prepareFiles, part } = attachments
  const input = createFormInput(() => form, {
    uploads: uploadApi,
    beside: attachments.contents,
    part,
    inWords: taskInWords,
    choice: [...SCHEDULE_FIELDS, 'proposedBy'],
    // What others have moved stays there for whoever has changed only the repetition.
    followChoice(before, now) {
      // The newer deadline is taken only if both versions have a selected one and the form still
      // holds the earlier. With 100 before and 200 now, a form at 100 moves to 200, while one at
      // 150 keeps its own.
      const hasDeadline = [before, now].every(({ deadlineOption }) => deadlineOption === 'select')
      if (hasDeadline && form.deadline === before.deadline) schedule.setDeadline(toNumber(now.deadline))
      // Reports the deadline only where the form now agrees with the newer version; a differing
      // one gives undefined.
      return form.deadline === now.deadline ? { deadline: form.deadline } : undefined
    },
    // Gives a fresh schedule only for a new form that has a proposal and whose deadline has
    // passed. In other cases the chain ends in a falsy value.
    byClock: () =>
      !params.edit && form.proposedBy && hasPassed(form.deadline) && proposedSchedule(form.proposedBy),
    text: 'body',
    settle: settleReach(form),
    demand: () => enforceRights(state, types.isHidden()),
  })
  const types = createTypeRules(state, input)
  const schedule = createScheduleRules(form)

  // Reads the form's present kind and zub at each call, so the answer can change after either
  // does. Kinds that are not tasks have no default.
  const defaultCategoryID = () =>
    kind.value.isTask ? taskCategories.getDefaultCategory(form.zubID) : undefined

  // The place comes from the address, not from the asset's details. If the request fails,
  // `form.asset` is left as it was and the caller's `catch` reports the error.
  async function presetAsset(assetID: number): Promise<void> {
    const { ID, name } = await assetManagementApi.getAssetDetail(assetID)
    input.fill(() => (form.asset = { ID, name, placeID: params.locationID }))
  }

  async function startNew(): Promise<void> {
    input.fill(() => (form.additionalFields = toolFieldsOf(kind.value, form.zubID)))
    // Handed to `input` instead of being awaited here, so a slow or failed asset request does not
    // hold up the presets of place and category.
    if (params.assetID) input.awaits(presetAsset(params.assetID).catch(errorHandler.errorMessage))
    await Promise.all([
      whenTreesSettle(kind.value),
      loadTreeOf(params.locationID, roomLocations),
      loadTreeOf(params.categoryID, kind.value.tree),
    ])
    // Has to follow the loading above, because `presetPlace` looks up its entries in those trees.
    types.preset(presetPlace)
  }

  /** A template that the member has chosen meanwhile has its own. */
  function presetPlace(): void {
    const takesDefault = !toFlag(demands.value.formSettings?.categoryRequired)
    // A category from the address wins even where one is required. The default steps in only if
    // the settings do not require a category, since there the member has to choose.
    const categoryID = params.categoryID ?? (takesDefault ? defaultCategoryID() : undefined)
    if (!form.location.length)
      form.location = entriesOf(roomLocations, params.locationID, params.locExtra, params.locName)
    if (!form.category.length) form.category = entriesOf(kind.value.tree, categoryID, params.catExtra)
  }

  const kindOfItem = (item: TaskRecord): FormKind => {
    const type = storedKindOf(item)
    return kindOf(type, toolOf(type, item.zubID, params.toolName))
  }

  /** A template gives way to what the address has preset, and leaves the zub's default category open. */
  function placeOf(item: TaskRecord): Partial<TaskFormRecord> {
    const { categoryID, category, catExtra, locationID, location, locExtra, zubID } = item
    const isTemplate = isFromTemplate(item, params.edit?.editMode ?? false)
    // If the default is 7, a template stored with 7 is read with ID 0, and one stored with 8 keeps
    // 8. An edited or otherwise stored item that is no template keeps its 7.
    const ID = isTemplate && categoryID === defaultCategoryID() ? 0 : categoryID
    const read = isTemplate ? templateEntries : storedEntries
    const { tree } = kindOfItem(item)
    // Spreading a falsy value adds no key. A place or category that the item lacks, or that the
    // address has preset, is therefore absent from the result and cannot overwrite the form's.
    return {
      ...((categoryID || catExtra) &&
        !params.categoryID && { category: read(tree, { ID, name: category, extra: catExtra }, zubID) }),
      ...((locationID || locExtra) &&
        !params.locationID && {
          location: read(roomLocations, { ID: locationID, name: location, extra: locExtra }, zubID),
        }),
    }
  }

  /** `source` is the template or the draft whose hidden item this is. */
  function itemOf({ event }: TaskDetail, source?: TemplateRecord): TaskRecord {
    // The draft mark may sit on the item or on its source; either is enough. With a transfer the
    // form's zub replaces the item's, so kind, path and fields are all worked out for the zub
    // being written to.
    const isDraft = event.isDraft || toFlag(source?.options.isDraft)
    return { ...event, isDraft, ...(source?.transfer && { zubID: form.zubID }) }
  }

  /** Presets and defaults, or a stored item. */
  const filler = {
    startNew,
    /** Reads the trees that `fieldsOf` needs for the item. By default those of the address's kind. */
    readTrees: (item?: TaskRecord): Promise<unknown> => whenTreesSettle(item ? kindOfItem(item) : kind.value),

    fieldsOf: (detail: TaskDetail, source?: TemplateRecord): Partial<TaskFormRecord> => {
      const item = itemOf(detail, source)
      // Taken from the item and not from `kind.value`, because the form may still have another
      // type while these fields are computed.
      const itemKind = kindOfItem(item)
      const path = typePath(itemKind.tree, item.zubID, item.categoryID)
      // Later spreads win: template options override what the item gave, and place and category
      // come after both. `proposedBy` is set in any case, to undefined when there is no source.
      return {
        ...applyItem({ ...detail, event: item }, params.edit?.editMode ?? false),
        // A template may leave the title to the member.
        headline: item.title || form.headline,
        ...(params.edit && !source && proposedPeople(item, proposalOf(path, itemKind, item.zubID))),
        ...(source && applyTemplateOptions(source.options)),
        proposedBy: source && proposedBy(item, source),
        ...placeOf(item),
        additionalFields: toolFieldsOf(itemKind, item.zubID).map((field) =>
          withStoredValue(field, item.additionalFields?.[field.name]),
        ),
      }
    },

    /** Takes over the item's files and its checklist. */
    adopt: (detail: TaskDetail, source?: TemplateRecord): void => {
      // Must come first, since it replaces the checklist API. Switching the checklist on before
      // would change the one that is about to be discarded.
      attachments.adopt(itemOf(detail, source), source?.transfer)
      if (toFlag(source?.options.createEmptyChecklist)) attachments.setHasChecklist(true)
      types.complete()
    },
  }

  return { form, input, uploadApi, prepareFiles, state, types, schedule, attachments, filler }
}

/*
 * Holds the reactive form and derives the rest from it in a chain: type and zub give the kind,
 * kind and category give the path, and the path gives the dispatcher, which feeds the demands.
 * These are computed values, so writing to `form` is enough to renew them. `enforceRights` is the
 * exception: it writes to the form and has to be called.
 */
import { computed, reactive } from 'vue'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { jsonToRecipients, recipientsToJson } from '@/shell/recipients/recipientSet'
import { userIsInRecipients } from '../../item/involvement'
import { newForm, VISIBILITY } from '../model/formRecord'
import { kindOf } from '../model/kindTable'
import { inherited, typePath } from '../model/typeDefaults'
import type { Demands } from '../model/validate'
import type { FormParams } from './formParams'

export type FormState = ReturnType<typeof createFormState>

/** The zub's tool for that kind of item; of several, the one that the address names. */
export function toolOf(type: string, zubID: number | undefined, toolName?: string) {
  const tools = Object.values(zubs.getTmTools(zubID)).filter(({ v2_tasks_type }) => v2_tasks_type === type)
  // An unknown or missing name falls back to the last matching tool; without a match the result is
  // undefined.
  return tools.find(({ key }) => key === toolName) ?? tools.at(-1)
}

/** What the rights demand of a new item. They limit what the member chooses, and open nothing that is `hidden`. */
export function enforceRights({ form, may, params }: FormState, isHidden: boolean): void {
  // Until the rights are known nothing is restricted, so a call made too early has to be repeated.
  if (params.edit || !rights.isResolved) return
  const given = isHidden ? VISIBILITY.private : VISIBILITY.public
  // Without this right the user becomes the sole recipient, whatever was chosen, and `everyone`
  // drops to the given visibility.
  if (!may.value.allowCreateOthers) {
    form.recipientList = [user.get()]
    if (form.public === VISIBILITY.everyone) form.public = given
  }
  // `everyone` is left alone here, as only the right to create for others decides on it. A private
  // item becomes public, unless it is hidden.
  if (!may.value.allowNotPublic && form.public !== VISIBILITY.everyone) form.public = given
}

/** The form's model, and what follows from its kind, its zub and its type. */
export function createFormState(params: FormParams) {
  const form = reactive(newForm(params.type, params.zubID ?? 0))
  const kind = computed(() => kindOf(form.type, toolOf(form.type, form.zubID, params.toolName)))
  // Only the first category counts; with none chosen the path is worked out without a category.
  const path = computed(() => typePath(kind.value.tree, form.zubID, form.category[0]?.ID))

  const may = computed(() => {
    const { isTask, notPublicRight, createOthersRight } = kind.value
    const has = (product: string) => user.hasProduct(product, form.zubID)
    const writes = (area: string) => rights.hasAccess(form.zubID, area, 'write')
    return {
      allowNotPublic: rights.hasAccess(form.zubID, ...notPublicRight),
      allowCreateOthers: rights.hasAccess(form.zubID, ...createOthersRight),
      allowAddAsset: form.type === 'REPAIR' && has('assetManagement'),
      walkthroughsEnabled: isTask && has('walkthroughs') && writes('walkthrough'),
      inspectionsEnabled: isTask && has('inspections') && writes('inspection'),
      analyticsEnabled: isTask && has('analytics'),
    }
  })

  const dispatcher = computed(() => {
    // Tasks have no dispatcher, so their list is built from an empty set.
    const set = kind.value.isTask ? undefined : inherited(path.value, 'dispatcher')
    return jsonToRecipients(set ?? {}, { activeOnly: true, zubID: form.zubID })
  })
  const demands = computed((): Demands => {
    const { tool, settings } = kind.value
    // A dispatcher list that includes the user counts as their own job, even if it names others
    // too. An empty list is not dispatched by others either.
    const isOwnJob = userIsInRecipients(recipientsToJson(dispatcher.value))
    return {
      tool,
      formSettings: settings && zubs.get()[form.zubID]?.[settings],
      isDispatchedByOthers: dispatcher.value.length > 0 && !isOwnJob,
    }
  })

  return { params, form, kind, path, may, dispatcher, demands }
}

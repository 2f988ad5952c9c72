/*
 * Builds the body that saves an asset from the state of its form. An ID in the form makes it an
 * update, and 0 makes it a new asset in the given zub. Texts are trimmed, dates become plain days,
 * and the counter goes out either with its values or blanked as a whole.
 */
import { ASSET_DATES, ASSET_TEXTS } from '@/common/assets/assetRecord'
import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import { formatDate } from '@/lib/dates/format'
import { toDate } from '@/lib/dates/stamps'
import { recordOf } from '@/lib/collections/recordOf'
import { isDeletedGroup } from '@/shell/groups/groups'
import { formulateCustomFieldsValues, type CustomFormField } from '@/tasks/fields/dataTypes/customFields'
import type { AssetForm } from './assetForm'

/**
 * The empty values are spelled out because a null stays in JSON, whereas an undefined key would
 * drop out and say nothing about the counter.
 */
const NO_COUNTER = {
  counterType: null,
  counterUnit: null,
  counterTypeUnitID: null,
  counterValue: null,
  counterFactor: null,
  decimalCount: 0,
  disableShrinkingValues: 0,
}

/** The counter type travels only through its unit. */
function counterOf(form: AssetForm) {
  if (!form.hasCounterBlock || !form.counterType) return NO_COUNTER
  // An empty factor goes out as 1, while a 0 that was typed in stays 0, since only null is
  // replaced.
  return {
    counterTypeUnitID: form.counterTypeUnitID,
    counterValue: form.counterValue,
    counterFactor: form.counterFactor ?? 1,
    decimalCount: form.decimalCount,
    disableShrinkingValues: form.disableShrinkingValues ? '1' : '0',
  }
}

/**
 * Only the first recipient counts. With nobody chosen, or with a deleted group, neither key is
 * sent.
 */
function responsibleOf([first]: Recipient[]) {
  if (!first) return {}
  if (!isGroupRecord(first)) return { recipient: first.ID }
  return isDeletedGroup(first) ? {} : { groupRecipient: first.ID }
}

function dayText(stamp: number | null): string | undefined {
  const day = toDate(stamp)
  return day ? formatDate(day, 'yyyy-MM-dd') : undefined
}

/** Without `customFields`, their values stay as they are stored. */
export function saveBodyOf(
  form: AssetForm,
  customFields: readonly CustomFormField[] | undefined,
  ticket?: string | null,
) {
  const locExtra = form.locExtra.trim()
  // An ID of 7 gives assetID 7 and no zubID; an ID of 0 gives the zubID alone. A locExtra of mere
  // spaces is empty after trimming and leaves `meta` without it.
  return {
    ...(form.ID ? { assetID: form.ID } : { zubID: form.zubID }),
    ...(form.replacedAssetID > 0 && { replacedAssetID: form.replacedAssetID }),
    ...responsibleOf(form.recipientList),
    basicData: {
      ...recordOf(ASSET_TEXTS, (key) => form[key].trim()),
      ...recordOf(ASSET_DATES, (key) => dayText(form[key])),
      ...counterOf(form),
      purchaseCost: form.purchaseCost,
      measurementType: form.measurementType,
      locationID: form.locationID ?? undefined,
    },
    status: form.status,
    ticket,
    assetTypeID: form.assetTypeID,
    dataTypeID: form.dataTypeID || undefined,
    customFieldsValues: customFields && formulateCustomFieldsValues(customFields),
    meta: locExtra ? { locExtra } : {},
  }
}

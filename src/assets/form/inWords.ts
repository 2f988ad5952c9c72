/*
 * Lists the content of the asset form as pairs of translated label and readable value. IDs are
 * looked up in the reference data and the configuration, so that names appear instead of numbers.
 * The controller fixes the configuration once and hands the resulting function to its form input,
 * which can then call it with the form alone.
 */
import type { AssetConfiguration } from '@/common/assets/assetConfiguration'
import { ASSET_DATES } from '@/common/assets/assetRecord'
import { assetTypes } from '@/common/assets/assetTypes'
import type { FormWords } from '@/common/form/formWords'
import { getDateText } from '@/core/dates/dateTexts'
import { roomLocations } from '@/core/reference/roomLocations'
import { t } from '@/i18n/lang'
import { keyInWords } from '@/lib/text'
import { namesOf } from '@/shell/recipients/recipientNames'
import type { CustomFormField } from '@/tasks/fields/dataTypes/customFields'
import { fieldText } from '@/tasks/fields/fieldTexts'
import { dateCaptions } from '../assetFacts'
import type { AssetForm } from './assetForm'

export const measurementText = (kind: string): string =>
  kind === 'meterReading' ? t('Meter reading', 'asset') : keyInWords(kind)

function counterInWords(form: AssetForm, { counterTypes }: AssetConfiguration): FormWords {
  // The switch of the block counts before the type: once it is off, a key that is still in
  // counterType is ignored, just as in the body that is saved.
  const counter = form.hasCounterBlock && counterTypes.find(({ key }) => key === form.counterType)
  // The row for the counter type stays, with an empty text, while the unit, the meter value and
  // the other rows drop out.
  if (!counter) return [[t('Counter type', 'asset'), '']]
  return [
    [t('Counter type', 'asset'), counter.label],
    [t('Unit', 'asset'), counter.units.find(({ ID }) => ID === form.counterTypeUnitID)?.label],
    [t('Initial meter value', 'asset'), form.counterValue],
    [t('Conversion factor', 'asset'), form.counterFactor],
    [t('Decimal places', 'asset'), form.decimalCount],
    [t('Kind of entry', 'asset'), measurementText(form.measurementType)],
  ]
}

/**
 * A type or location that is null is looked up as 0, and where nothing is found the value is
 * undefined rather than an error. The custom fields bring their own labels and stand between the
 * description and the counter.
 */
export const assetInWords =
  (configuration: AssetConfiguration) =>
  (form: AssetForm & { customFields: CustomFormField[] }): FormWords => [
    [t('Name', 'asset'), form.name],
    [t('Asset type', 'asset'), assetTypes.getSearchInputValue(form.assetTypeID ?? 0)?.name],
    [t('Location', 'asset'), roomLocations.getSearchInputValue(form.locationID ?? 0)?.name],
    [t('Where exactly', 'asset'), form.locExtra],
    [t('Responsible', 'asset'), namesOf(form.recipientList)],
    [t('Description', 'asset'), form.description],
    ...form.customFields.map((field) => [field.label, fieldText(field)] as const),
    ...counterInWords(form, configuration),
    [t('Make', 'asset'), form.make],
    [t('Model', 'asset'), form.model],
    [t('Serial number', 'asset'), form.serialNumber],
    [t('Supplier', 'asset'), form.supplier],
    [t('Purchase cost', 'asset'), form.purchaseCost],
    ...ASSET_DATES.map((date) => [dateCaptions()[date], getDateText(form[date])] as const),
  ]

/*
 * Decides what the asset form still lacks and words the messages. errorsOf checks the form's own
 * fields and returns an empty object when nothing is missing. isMissing judges one custom field,
 * and the controller attaches the message to that field.
 */
import type { CounterType } from '@/common/assets/assetConfiguration'
import { t } from '@/i18n/lang'
import type { CustomFormField } from '@/tasks/fields/dataTypes/customFields'
import { hasValue } from '@/tasks/fields/fieldValues'
import type { AssetForm } from './assetForm'

export type FormErrors = Partial<Record<keyof AssetForm, string>>

export const requiredText = (label: string): string => t('%name is required', 'asset', { '%name': label })

/** A required switch has to be on; 0 is a value. */
export const isMissing = (field: CustomFormField): boolean =>
  !field.optional && (field.value === false || !hasValue(field))

export function errorsOf(form: AssetForm, counter?: CounterType): FormErrors {
  const errors: FormErrors = {}
  const need = (key: keyof AssetForm, isGiven: unknown, label: string) => {
    if (!isGiven) errors[key] = requiredText(label)
  }

  need('name', form.name.trim(), t('Name', 'asset'))
  need('assetTypeID', form.assetTypeID, t('Asset type', 'asset'))
  need('status', form.status.length, t('Status', 'asset'))
  if (form.hasCounterBlock) {
    need('counterType', form.counterType, t('Counter type', 'asset'))
    // A unit ID of 0 means that none was chosen, so it counts as missing.
    need('counterTypeUnitID', form.counterTypeUnitID, t('Unit', 'asset'))
    // The value is compared with null because a meter may start at 0. It is required only if the
    // chosen type has consumption; when no type was found, nothing is asked here.
    need(
      'counterValue',
      !counter?.hasConsumption || form.counterValue !== null,
      t('Initial meter value', 'asset'),
    )
  }
  return errors
}

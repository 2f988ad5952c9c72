/*
 * Carries a custom field through its editor: the stored record becomes flat form values, these are
 * checked, and the body of the save is built from them. The form holds the settings of the
 * different field types side by side, whichever type is chosen. Only the body is narrowed to the
 * settings of the chosen type. `FieldForm` is derived from what `toFieldForm` returns, so a member
 * added there is known to the other steps at once.
 */
import type { FormWords } from '@/common/form/formWords'
import { t } from '@/i18n/lang'
import { storedNumber } from '@/lib/decimal'
import { toFlag } from '@/lib/wire'
import { chosenLabel, type Choice } from '@/ui/fields/choice'
import type { CustomFieldBody } from '../dataTypeApi'
import type { CustomFieldMeta, CustomFieldRecord, CustomFieldType } from '../records'

export function fieldTypeChoices(): Choice<CustomFieldType>[] {
  return [
    { value: 'string', label: t('Short text', 'asset') },
    { value: 'text', label: t('Long text', 'asset') },
    { value: 'number', label: t('Number', 'asset') },
    { value: 'date', label: t('Date', 'asset') },
    { value: 'datetime', label: t('Date and time', 'asset') },
    { value: 'bool', label: t('Yes or no', 'asset') },
    { value: 'select', label: t('Drop-down list', 'asset') },
    { value: 'radio', label: t('Radio buttons', 'asset') },
  ]
}

export function fieldTypeName({ fieldType }: CustomFieldRecord): string {
  return chosenLabel(fieldTypeChoices(), fieldType) ?? ''
}

/**
 * Without a field it gives the start values of a new one: short text, step 1 and two blank
 * options, the least number that a choice needs. A step of null also becomes 1.
 */
export function toFieldForm(field?: CustomFieldRecord) {
  const meta = field?.meta ?? {}
  return {
    name: field?.name ?? '',
    fieldType: field?.fieldType ?? 'string',
    required: field?.required ?? false,
    min: storedNumber(meta.min),
    max: storedNumber(meta.max),
    steps: storedNumber(meta.steps ?? 1),
    hideDate: toFlag(meta.hideDate),
    hideTime: toFlag(meta.hideTime),
    options: meta.options?.map(({ value }) => String(value)) ?? ['', ''],
    verticalOrient: toFlag(meta.verticalOrient),
  }
}

export type FieldForm = ReturnType<typeof toFieldForm>

export const fieldInWords = ({ name, fieldType, min, max, steps }: FieldForm): FormWords => [
  [t('Name', 'asset'), name],
  [t('Field type', 'asset'), chosenLabel(fieldTypeChoices(), fieldType)],
  [t('Minimum', 'asset'), min],
  [t('Maximum', 'asset'), max],
  [t('Step', 'asset'), steps],
]

export const hasOptions = ({ fieldType }: FieldForm): boolean =>
  fieldType === 'select' || fieldType === 'radio'

/**
 * Trims before it removes duplicates, so "Pipe" and "Pipe " count as one. The check and the body
 * share this list, so the options counted are the ones sent.
 */
const optionsOf = (form: FieldForm) => [...new Set(form.options.map((text) => text.trim()).filter(Boolean))]

/**
 * True marks a member that is wrong, not one that is fine.
 */
export function checkFieldForm(form: FieldForm): { name: boolean; options: boolean } {
  return { name: form.name.trim() === '', options: hasOptions(form) && optionsOf(form).length < 2 }
}

function metaOf(form: FieldForm): CustomFieldMeta | undefined {
  const options = optionsOf(form).map((text) => ({ value: text, label: text }))
  const byType: Partial<Record<CustomFieldType, CustomFieldMeta>> = {
    number: { min: form.min, max: form.max, steps: form.steps },
    datetime: { hideDate: form.hideDate, hideTime: form.hideTime },
    select: { options },
    radio: { options, verticalOrient: form.verticalOrient },
  }
  // Undefined for types without settings, such as "bool" or "date", even if the form still holds
  // limits or options.
  return byType[form.fieldType]
}

export function toFieldBody(form: FieldForm): CustomFieldBody {
  return {
    name: form.name.trim(),
    fieldType: form.fieldType,
    isRequired: form.required ? 'Y' : 'N',
    meta: metaOf(form),
  }
}

import { getDateText, getDateTimeText, getTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { toFlag } from '@/lib/wire'
import type { CustomFormField } from '@/tasks/fields/dataTypes/customFields'

/** A custom field's value in words; markup for the type "text", and empty when there is none. */
export function customValueText({ type, value, meta }: CustomFormField): string {
  if (typeof value === 'boolean') return value ? t('Yes', 'asset') : t('No', 'asset')
  if (typeof value === 'object' || value === '') return ''
  if (type !== 'time') {
    return meta.options?.find((option) => String(option.value) === String(value))?.label ?? String(value)
  }
  if (toFlag(meta.hideTime)) return getDateText(value)
  return toFlag(meta.hideDate) ? getTimeText(value) : getDateTimeText(value)
}

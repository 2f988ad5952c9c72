/*
 * Puts a field's value into words for places where it is read, not edited. `fieldText` chooses by
 * the field's type and hands dates, recipients and tree nodes to helpers. Text typed beside a
 * choice is joined to the name of that choice, and either may be missing.
 */
import { getDateText, getTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { storedNumberText } from '@/lib/typedNumber'
import { toFlag, toNumber } from '@/lib/wire'
import { namesOf } from '@/shell/recipients/recipientNames'
import type { TypeName } from '../boxes/readBoxes'
import type { GenericFieldRecord } from './fieldRecord'
import { recipientsOf, treeChoicesOf } from './fieldValues'
import { getDateTimeText } from '../item/timeTexts'
import { tmToolType } from '../types/tmToolType'

/** Reactive, and starts the tree's load. */
export const treeNodeName: TypeName = (key, ID) => tmToolType.getSearchInputValue(key, ID)?.name

/**
 * An empty or zero stamp gives "". If both parts are flagged as hidden, `hideTime` wins and the
 * date is shown.
 */
function timeText({ value, meta }: GenericFieldRecord): string {
  const stamp = toNumber(value)
  if (!stamp) return ''
  if (toFlag(meta.hideTime)) return getDateText(stamp)
  return toFlag(meta.hideDate) ? getTimeText(stamp) : getDateTimeText(stamp)
}

/** A field's value for reading: markup for the type "text", and "" when there is nothing to show. */
export function fieldText(field: GenericFieldRecord): string {
  const { value, meta } = field
  switch (field.type) {
    case 'hidden':
    case 'post':
      return ''
    case 'bool':
      return value ? t('Yes', 'tasks') : t('No', 'tasks')
    case 'time':
      return timeText(field)
    case 'user_group':
      return [namesOf(recipientsOf(field)), field.freetextValue].filter(Boolean).join(', ')
    case 'tree': {
      const [node] = treeChoicesOf(field)
      const path = node && meta.key && treeNodeName(meta.key, node.ID)
      return [path, field.freetextValue].filter(Boolean).join(' ')
    }
    default: {
      // Null is an "object" to `typeof` as well, so it gives "" and not "null".
      const plain = typeof value === 'object' ? '' : String(value)
      if (field.type === 'number') return storedNumberText(plain)
      // Compared as text, so a stored "3" finds the option 3. A value that matches no option is
      // shown as it is.
      return meta.options?.find((option) => String(option.value) === plain)?.label ?? plain
    }
  }
}

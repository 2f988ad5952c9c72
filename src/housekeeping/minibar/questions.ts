/*
 * Puts the yes-or-no questions that come before a minibar is charged, corrected or reset. Each
 * function resolves to a boolean and changes nothing itself; useMinibarCtrl acts on the answer.
 */
import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'

export type ConsumptionAction = 'submit' | 'noConsumption'

/** `laterDay` is the one for which it is booked, if the member sees the minibar of an earlier one. */
export function askToCharge(action: ConsumptionAction, laterDay?: string): Promise<boolean> {
  const question =
    action === 'noConsumption'
      ? {
          headline: t('No consumption', 'housekeeping'),
          text: t('No consumption for today. Do you want to proceed?', 'housekeeping'),
        }
      : {
          headline: t('Submit consumption', 'housekeeping'),
          text: t('Do you want to book this consumption and set the minibar to done?', 'housekeeping'),
        }
  // Without a later day this stays undefined, and the filter below drops it, so the text has no
  // stray leading space. With one, the date sentence comes before the question.
  const bookedFor =
    laterDay && t('This will be booked for today, %date.', 'housekeeping', { '%date': laterDay })
  return askToConfirm({
    ...question,
    text: [bookedFor, question.text].filter(Boolean).join(' '),
    cancel: t('Cancel', 'housekeeping'),
    confirm: t('Continue', 'housekeeping'),
  })
}

export async function askToEdit(): Promise<boolean> {
  const title = t('Options', 'housekeeping')
  const text = t('Edit consumption', 'housekeeping')
  const cancel = t('Cancel', 'comments')
  // Without the picker, its single option becomes the confirm button of a dialog, so callers get a
  // boolean either way.
  if (!listPicker.isAvailable) return askToConfirm({ headline: title, confirm: text, cancel })
  // There is just one item, so whatever is not null means that editing was chosen.
  return (await listPicker.pick({ title, items: [{ text, value: 'Edit' }], cancelLabel: cancel })) !== null
}

export function askToReset(): Promise<boolean> {
  return askToConfirm({
    headline: t('Reset stock', 'housekeeping'),
    text: t('Do you really want to reset the stock of this minibar?', 'housekeeping'),
    confirm: t('Reset', 'housekeeping'),
    danger: true,
  })
}

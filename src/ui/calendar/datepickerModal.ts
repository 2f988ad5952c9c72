/*
 * Opens the date picker as a dialog, filling in whatever the caller leaves out. The handle
 * returned leads to the button pressed and the date.
 */
import { t } from '@/i18n/lang'
import { dialogs, type DialogHandle } from '../dialogs/dialogs'
import type { DatepickerConfig, DatepickerResult } from './datepickerConfig'
import DatepickerDialog from './DatepickerDialog.vue'

export function datepickerButtons(): DatepickerConfig['buttons'] {
  return [
    { id: 'cancel', text: t('Cancel', 'mobileApp') },
    { id: 'clear', text: t('Clear', 'mobileApp'), variant: 'danger' },
    { id: 'confirm', text: t('Confirm', 'mobileApp'), variant: 'primary' },
  ]
}

export const datepickerModal = {
  open(config: Partial<DatepickerConfig> = {}): DialogHandle<DatepickerResult> {
    const {
      headline = t('Select date', 'mobileApp'),
      text = '',
      buttons = datepickerButtons(),
      datepickerMode = 'day',
    } = config
    // The defaults follow the spread, so a key passed as undefined gets its default too; date, min
    // and max pass through unchanged.
    return dialogs.open(DatepickerDialog, { config: { ...config, headline, text, buttons, datepickerMode } })
  },
}

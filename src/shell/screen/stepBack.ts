import { appHistory, type BackResult } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { appEvents } from '@/platform/appEvents'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { appName } from './appName'

/** A step back that, where there is nowhere to go, offers to leave the app. */
export async function stepBack(): Promise<BackResult> {
  const result = await appHistory.goBack()
  if (result === 'start') void askToExit()
  return result
}

async function askToExit(): Promise<void> {
  const wantsToExit = await askToConfirm({
    headline: appName(),
    text: t('Do you want to Exit?', 'mobileApp'),
    cancel: t('No', 'mobileApp'),
    confirm: t('Yes', 'mobileApp'),
  })
  if (wantsToExit) appEvents.exitApp()
}

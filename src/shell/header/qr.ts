import { nativeBridge } from '@/core/host/nativeBridge'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { fixStatusbar } from '@/platform/systemBars'
import { alert } from '../screen/alert'
import { scanRoute } from './scanRoute'

export function scanFailureText(error: unknown): string {
  const reason = error instanceof Error ? error.message : String(error)
  return reason === 'Illegal access'
    ? t('Access to camera is required but not allowed due to system settings.', 'mobileApp')
    : `${t('Unknown error', 'mobileApp')}: ${reason}`
}

/** Scans a code and goes where it leads. */
export async function qr(): Promise<void> {
  try {
    const { text } = await nativeBridge.scanQR().finally(fixStatusbar)
    if (text) await router.push(scanRoute(text))
  } catch (error) {
    await alert(scanFailureText(error))
  }
}

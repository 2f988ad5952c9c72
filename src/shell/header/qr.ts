/*
 * Opens the native scanner, turns the scanned text into a route and goes there; a failure on the
 * way ends in an alert.
 */
import { errorReporter } from '@/core/errors/errorReporter'
import { nativeBridge } from '@/core/host/nativeBridge'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { fixStatusbar } from '@/platform/systemBars'
import { alert } from '../screen/alert'
import { scanRoute } from './scanRoute'

const reasonOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
/**
 * The refusal is told by this exact message alone; any other wording counts as an unknown error,
 * which is also what gets reported.
 */
const isCameraRefused = (error: unknown) => reasonOf(error) === 'Illegal access'

export function scanFailureText(error: unknown): string {
  return isCameraRefused(error)
    ? t('Access to camera is required but not allowed due to system settings.', 'mobileApp')
    : `${t('Unknown error', 'mobileApp')}: ${reasonOf(error)}`
}

/** Scans a code and goes where it leads. With `reportAs`, the error service hears of an unknown failure. */
export async function qr(reportAs?: string): Promise<void> {
  try {
    // Runs after a failed scan too, and before the alert opens.
    const { text } = await nativeBridge.scanQR().finally(fixStatusbar)
    // An empty result ends quietly, with neither a route nor an alert.
    if (text) await router.push(scanRoute(text))
  } catch (error) {
    if (reportAs && !isCameraRefused(error)) errorReporter.report(error, reportAs)
    await alert(scanFailureText(error))
  }
}

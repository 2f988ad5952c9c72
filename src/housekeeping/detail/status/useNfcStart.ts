/*
 * Turns a scanned tag into the start of a work, and tells the rest of the detail whether a scan is
 * still needed. Each scan first closes an earlier notice, then is ignored, accepted or answered
 * with a notice about the wrong tag. An accepted scan is remembered as the details object it was
 * made for, so the need for a scan returns as soon as other details take its place.
 */
import { computed, shallowRef } from 'vue'
import { nativeNfc } from '@/core/host/nativeNfc'
import { nfcListener, type TagRead } from '@/core/nfc/nfcListener'
import { t } from '@/i18n/lang'
import { vibration } from '@/platform/vibration'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import type { WorkDetails } from '../detailApi'
import type { WorkContext } from '../workContext'
import { isWaiting } from '../workRules'

/**
 * A code has to equal nfcID, but need only be contained in smartTagID.
 */
const matches = (code: string, { smartTagID, nfcID }: TagRead) => code === nfcID || smartTagID.includes(code)

/** Starts a work when a tag is scanned, and holds the rule of the zubs that allow no other start. */
export function useNfcStart({ details, work, settings }: WorkContext, start: () => void) {
  /** A matching scan counts until the next load. */
  const scannedFor = shallowRef<WorkDetails>()
  let notice: ConfirmHandle | undefined

  /** In the app's own dialog, since the next scan takes it away. */
  async function tell(headline: string, text: string): Promise<void> {
    const buttons: ConfirmButton[] = [{ id: 'ok', text: t('OK', 'housekeeping'), variant: 'primary' }]
    notice = confirmModal.openInApp({ headline, text, buttons })
    await unlessDismissed(notice)
  }

  async function askForTag(): Promise<void> {
    const headline = t('NFC tag needed', 'tasks')
    const text = t(
      'To get started, you must first scan the NFC Tag associated with this room.',
      'housekeeping',
    )
    // Only with isIosNfc does the dialog itself begin a scan, once confirmed. Elsewhere it merely
    // informs, and the scan arrives through the listener below.
    if (!nativeNfc.isIosNfc) return tell(headline, text)
    const labels = { cancel: t('Cancel', 'housekeeping'), confirm: t('Scan now', 'housekeeping') }
    if (await askToConfirm({ headline, text, ...labels })) await nfcListener.scanTag()
  }

  // All three must hold: the setting is on, the room has tags, and none of them was scanned for
  // these very details.
  const isRequired = computed(
    () =>
      settings.value.forceMobileTagIfAvailable === true &&
      details.value.tagCodes.length > 0 &&
      scannedFor.value !== details.value,
  )

  // An open or waiting work takes a scan even where none is required. A paused one does so only
  // while the rule applies and the member may set the work status.
  function awaitsScan(): boolean {
    const { workStatus } = work.value
    if (workStatus === 'open' || workStatus === 'waiting') return true
    return (
      isRequired.value && details.value.canSetWorkStatus && (workStatus === 'paused' || isWaiting(workStatus))
    )
  }

  nfcListener.on('scanned', (event, read) => {
    // Comes before the checks, so a scan that starts nothing here is claimed as well.
    event.preventDefault()
    vibration.vibrate(100)
    notice?.dismiss()
    if (!awaitsScan()) return
    // Has to come before the next check: a match makes isRequired false at once, and the start
    // asks isRequired again before it goes ahead. Where no scan is required, whatever tag was read
    // starts the work.
    if (details.value.tagCodes.some((code) => matches(code, read))) scannedFor.value = details.value
    if (!isRequired.value) {
      start()
      return
    }
    void tell(
      t('Wrong NFC tag', 'tasks'),
      t('The tag you have scanned is not registered for this room.', 'housekeeping'),
    )
  })

  return {
    isRequired,
    askForTag,
    /** An answer would start the work, so it needs the scan as well. */
    barsAnswers: () =>
      isRequired.value && ['open', 'rework', 'failed', 'waiting'].includes(work.value.workStatus),
  }
}

export type NfcStart = ReturnType<typeof useNfcStart>

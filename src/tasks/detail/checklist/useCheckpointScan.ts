import type { Ref } from 'vue'
import { nfcListener } from '@/core/nfc/nfcListener'
import { user } from '@/core/session/user'
import { vibration } from '@/platform/vibration'
import { nowInSeconds } from '../../checklist/engine/answerRules'
import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'
import { scanSmartTag, WRONG_SCAN } from '../../checklist/scanSmartTag'
import type { ScannedTag } from '../../checklist/walkSetup/tagBinding'
import { checkpointOf } from './checkpointScan'

const PASSED_MS = 50

/** Passes a walk's checkpoints by NFC and by QR code. */
export function useCheckpointScan(clApi: Ref<ChecklistApi | undefined>) {
  function handleCheckpointScan(scan: ScannedTag): void {
    const api = clApi.value
    const checkpoint = api && checkpointOf(api, scan)
    if (!checkpoint || checkpoint === 'ignored') return

    const isFixed = api.hasFixedOrder()
    if (isFixed) api.nfcErr = checkpoint === 'wrong'
    vibration.vibrate(checkpoint === 'wrong' ? WRONG_SCAN : PASSED_MS)
    if (checkpoint === 'wrong') return

    const { ID } = user.get()
    const createTime = isFixed ? undefined : nowInSeconds()
    api
      .respond({ state: 'done', text: '', userID: ID, activeUserID: ID, createTime }, checkpoint)
      .catch(() => {
        // A refused answer has been taken back. The member may have walked on without looking at the screen.
        if (clApi.value?.getQuest(checkpoint.ID)?.errors.length) vibration.vibrate(WRONG_SCAN)
      })
  }

  // While an item is open, no tag leads away from it.
  nfcListener.on('scanned', (event, read) => {
    event.preventDefault()
    handleCheckpointScan(read)
  })

  return {
    scanNFCIOS: () => nfcListener.scanTag(),
    async scanQR(): Promise<void> {
      const smartTagID = await scanSmartTag()
      if (smartTagID) handleCheckpointScan({ smartTagID })
    },
  }
}

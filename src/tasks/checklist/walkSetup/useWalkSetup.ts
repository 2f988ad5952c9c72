import { computed, ref } from 'vue'
import { nfcListener } from '@/core/nfc/nfcListener'
import { t, tKey } from '@/i18n/lang'
import { appOS } from '@/platform/build'
import { vibration } from '@/platform/vibration'
import { alert } from '@/shell/screen/alert'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { needsTag } from '../engine/order'
import type { QuestRecord } from '../records'
import { scanSmartTag, WRONG_SCAN } from '../scanSmartTag'
import { bindingError, type ScannedTag } from './tagBinding'

/** Binds scanned tags to checkpoints. While it lives it claims every NFC read, so that none leaves the form. */
export function useWalkSetup(api: () => ChecklistApi) {
  const isIOs = appOS === 'ios'
  const chosenKey = ref<number>()

  /** The checkpoint that the next tag is bound to. */
  const nextQuest = computed(() => {
    const waiting = api().checklist.quests.filter(needsTag)
    return waiting.find(({ key }) => key === chosenKey.value) ?? waiting[0]
  })

  function bind(tag: ScannedTag, checkpoint = nextQuest.value): void {
    if (!api().isWalkSetup) {
      void alert(
        t(
          'You cannot save new tags at the moment. Please save this checklist first and access the setup later.',
          'checklist',
        ),
      )
      return
    }
    // iOS gives every tag the same stand-in for an ID.
    const error = bindingError(api().checklist.quests, checkpoint, tag, !isIOs, api().hasFixedOrder())
    if (error) {
      vibration.vibrate(WRONG_SCAN)
      void alert(tKey(error, 'checklist'))
    } else if (checkpoint) {
      Object.assign(checkpoint.meta, { nfcID: tag.nfcID, smartTagID: tag.smartTagID })
      chosenKey.value = undefined
    }
  }

  nfcListener.on('scanned', (event, { nfcID, smartTagID }) => {
    event.preventDefault()
    vibration.vibrate(100)
    bind({ nfcID: nfcID || (isIOs ? 'unknownFromIOSSetup' : undefined), smartTagID })
  })

  return {
    isIOs,
    nextQuest,

    /** Makes a checkpoint the next one; one that has a tag loses it. */
    onCPClick: (quest: QuestRecord): void => {
      delete quest.meta.nfcID
      delete quest.meta.smartTagID
      chosenKey.value = quest.key
    },

    scanQR: async (quest: QuestRecord): Promise<void> => {
      const smartTagID = await scanSmartTag()
      if (smartTagID) bind({ smartTagID }, quest)
    },

    scanNFCIOS: () => nfcListener.scanTag(),
  }
}

export type WalkSetup = ReturnType<typeof useWalkSetup>

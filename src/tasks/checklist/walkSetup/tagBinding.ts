import { mark } from '@/i18n/lang'
import type { QuestRecord } from '../records'

export interface ScannedTag {
  nfcID?: string
  smartTagID?: string
}

function carries({ meta }: QuestRecord, { nfcID, smartTagID }: ScannedTag, comparesNfcIds: boolean): boolean {
  if (comparesNfcIds && nfcID && nfcID === meta.nfcID) return true
  // A code read by NFC has a prefix that the same code from a QR scan lacks.
  if (!smartTagID || !meta.smartTagID) return false
  return smartTagID.includes(meta.smartTagID) || meta.smartTagID.includes(smartTagID)
}

/** Why a tag cannot be bound to a checkpoint, as a key of the category "checklist". */
export function bindingError(
  quests: readonly QuestRecord[],
  checkpoint: QuestRecord | undefined,
  tag: ScannedTag,
  comparesNfcIds: boolean,
  hasFixedOrder: boolean,
): string | undefined {
  if (!checkpoint) return mark('Uh oh! There is no empty checkpoint to scan.', 'checklist')
  if (!tag.nfcID && !tag.smartTagID) return mark('Error scanning the code! Invalid or no nfcID.', 'checklist')
  const index = quests.indexOf(checkpoint)
  // In a free order a scan passes the first checkpoint with that tag, and so never the second.
  const others = hasFixedOrder
    ? [quests[index - 1], quests[index + 1]]
    : quests.filter((quest) => quest !== checkpoint)
  const isTaken = others.some((quest) => quest && carries(quest, tag, comparesNfcIds))
  return isTaken
    ? mark(
        'Uh oh! You already used this code for an neighbouring checkpoint. Please use another!',
        'checklist',
      )
    : undefined
}

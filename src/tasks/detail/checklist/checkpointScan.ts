import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'
import { isCheckpoint, requiresTag } from '../../checklist/engine/order'
import type { QuestRecord } from '../../checklist/records'
import type { ScannedTag } from '../../checklist/walkSetup/tagBinding'

/** A code that was read by NFC begins with the record's scheme character; the same code from a QR code does not. */
const bareCode = (code?: string | null) => (code ?? '').replace('\u0004', '')

function names(scan: ScannedTag, { meta }: QuestRecord): boolean {
  if (scan.nfcID && scan.nfcID === meta.nfcID) return true
  const code = bareCode(meta.smartTagID)
  return code !== '' && bareCode(scan.smartTagID).includes(code)
}

/** The checkpoint that a scan passes. In a fixed order a scan is "ignored" while something else is to be answered. */
export function checkpointOf(api: ChecklistApi, scan: ScannedTag): QuestRecord | 'wrong' | 'ignored' {
  if (!api.hasFixedOrder())
    return api.checklist.quests.find((quest) => isCheckpoint(quest) && names(scan, quest)) ?? 'wrong'

  const nextQuest = api.getNextQuest()
  if (nextQuest && !requiresTag(nextQuest)) return 'ignored'
  const next = api.getNextCheckpoint()
  return next && names(scan, next) ? next : 'wrong'
}

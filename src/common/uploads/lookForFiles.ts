import { unlessRefused } from '@/core/http/refusals'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { askNextTime } from '../form/kept/leftForms'
import { isAmong, tellMissingFiles } from './uploadFailure'

/**
 * Calls `tellMissingFiles` once `readStored` gets through. The member may have left the screen by then. If the app ends before that, its
 * next run asks them to look at the `item`.
 */
export function lookForFiles(
  item: string,
  sent: readonly AttachmentRecord[],
  before: readonly AttachmentRecord[],
  readStored: () => Promise<readonly AttachmentRecord[] | undefined> | undefined,
): void {
  if (!sent.length && !before.length) return
  const isOld = isAmong(before)
  const added = sent.filter((file) => !isOld(file)).map(({ title }) => title)
  const hasFound = added.length ? askNextTime(added.join(', '), item) : undefined
  async function compare(): Promise<void> {
    const stored = await readStored()
    if (stored) tellMissingFiles(sent, stored, before)
  }
  detached(() => void untilAnswered(() => unlessRefused(compare())).then(hasFound))
}

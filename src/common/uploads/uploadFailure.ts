import { errorHandler, failureText } from '@/core/errors/errorHandler'
import { errorReporter } from '@/core/errors/errorReporter'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { isRecord, toFlag, toNumber } from '@/lib/wire'
import type { DeviceFile } from '@/platform/files/camera'
import { alert } from '@/shell/screen/alert'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { goesThroughHost } from './transports'

/** The member stopped it: "cancel" while it waited, "canceled" while it was being sent. */
export class UploadCancelled extends Error {
  override readonly name = 'UploadCancelled'
}

const isTooLarge = (failure: unknown) => failure instanceof HttpFailure && failure.status === 413

/** Why a file was not stored, in the server's words where it gave any. */
export function uploadErrorText(failure: unknown): string {
  if (isTooLarge(failure)) return t('Error! Uploaded file is too large!', 'attachments')
  if (failure instanceof UploadCancelled) return t('Upload not completed', 'attachments')
  const { data, cause } = isRecord(failure) ? failure : {}
  if (isRecord(data) && typeof data.error_msg === 'string' && data.error_msg) return data.error_msg
  return failureText(cause ?? failure)
}

export function alertUploadFailure(failure: unknown, file: DeviceFile): void {
  if (isTooLarge(failure)) {
    void alert(uploadErrorText(failure))
  } else if (typeof file === 'string' && !goesThroughHost(file)) {
    errorReporter.report(failure, 'Transmission error')
    void alert(t('Transmission error', 'attachments'))
  }
}

export function tellLostFiles(titles: readonly string[]): void {
  if (!titles.length) return
  const files = titles.join(', ')
  void alert(t('Some files are missing. Please add them again: %files', 'attachments', { '%files': files }))
}

/** Compares by `ID`. A profile picture has none, and so is never among them. */
export const isAmong =
  (files: readonly AttachmentRecord[]) =>
  ({ ID }: AttachmentRecord): boolean =>
    toNumber(ID) > 0 && files.some((file) => toNumber(file.ID) === toNumber(ID))

/**
 * The titles of the `sent` files that are not `stored`. The server may have renamed some, so nothing is missing while there are
 * as many: hidden references, and files that were to be `removed`, do not count.
 */
export function missingFiles(
  sent: readonly AttachmentRecord[],
  stored: readonly AttachmentRecord[],
  removed: readonly AttachmentRecord[] = [],
): string[] {
  const titles = sent.map(({ title }) => title)
  const isRemoved = isAmong(removed)
  const files = stored.filter(
    (file) => !isRemoved(file) && (!toFlag(file.hidden) || titles.includes(file.title)),
  )
  if (files.length >= sent.length) return []
  const missing = titles.filter((title) => !files.some((file) => file.title === title))
  return missing.length ? missing : titles
}

/**
 * Names the files that a save has neither attached nor removed, as happens when their ticket has expired. A file that the item
 * had `before` is not called missing: others may have removed it.
 */
export function tellMissingFiles(
  sent: readonly AttachmentRecord[],
  stored: readonly AttachmentRecord[],
  before: readonly AttachmentRecord[] = [],
): void {
  const [isOld, isSent] = [isAmong(before), isAmong(sent)]
  const added = sent.filter((file) => !isOld(file))
  tellLostFiles(missingFiles(added, stored, before))
  const left = stored.filter((file) => isOld(file) && !isSent(file) && !toFlag(file.hidden))
  if (!left.length) return
  const files = left.map(({ title }) => title).join(', ')
  void alert(
    t('Some files are still there. Please remove them again: %files', 'attachments', { '%files': files }),
  )
}

/** "request failed" and "could not get ticket" tell the member nothing. */
export function showCause(failure: unknown): void {
  errorHandler.errorMessage(failure instanceof Error && failure.cause ? failure.cause : failure)
}

import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import type { AttachmentRecord } from '../../attachments/attachmentRecord'
import { openCropImageModal, type CropFrame } from '../crop/cropImageModal'
import type { UploadApi } from '../uploads'

/** A removal rejects with "request failed"; what the member needs to know is its cause. */
export function showRemovalFailure(failure: unknown): void {
  errorHandler.errorMessage(failure instanceof Error && failure.cause ? failure.cause : failure)
}

/** What the member can do to a file that they have uploaded. */
export function useUploadedFile(uploadApi: () => UploadApi) {
  return {
    removal: useAction((record: AttachmentRecord) => uploadApi().remove(record), showRemovalFailure),
    crop: useAction((record: AttachmentRecord, frame?: CropFrame) =>
      openCropImageModal(uploadApi(), record, frame),
    ),
  }
}

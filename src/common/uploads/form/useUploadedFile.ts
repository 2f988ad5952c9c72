/*
 * Wraps the removal and the cropping of an uploaded file as two separate actions, of which only
 * the removal passes `showCause`.
 */
import { proxyRefs } from 'vue'
import { useAction } from '@/core/errors/useAction'
import type { AttachmentRecord } from '../../attachments/attachmentRecord'
import { openCropImageModal, type CropFrame } from '../crop/cropImageModal'
import { showCause } from '../uploadFailure'
import type { UploadApi } from '../uploads'

/** What the member can do to a file that they have uploaded. */
export function useUploadedFile(uploadApi: () => UploadApi) {
  // `uploadApi()` is called at each run, so an API that was swapped meanwhile is the one used.
  return {
    removal: proxyRefs(useAction((record: AttachmentRecord) => uploadApi().remove(record), showCause)),
    crop: proxyRefs(
      useAction((record: AttachmentRecord, frame?: CropFrame) =>
        openCropImageModal(uploadApi(), record, frame),
      ),
    ),
  }
}

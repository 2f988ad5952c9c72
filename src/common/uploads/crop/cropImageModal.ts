/*
 * Shows an uploaded picture in a crop dialog that is imported lazily, then sends the box that the
 * member chose to the upload API. The caller gets the record which that API answers with; the
 * frame only sets ratio and shape.
 */
import { t } from '@/i18n/lang'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { signedAddress, type AttachmentRecord } from '../../attachments/attachmentRecord'
import type { UploadApi } from '../uploads'
import type { CropBox } from '../uploadWire'

export interface CropFrame {
  /** Width to height; free when missing. */
  ratio?: number
  shape?: 'rectangle' | 'circle'
}

interface CropConfig extends CropFrame {
  image: AttachmentRecord
  buttons: ConfirmButton[]
}

const CropDialog = lazyDialog(() => import('./CropDialog.vue'))

const cropImageModal = {
  // `image` is taken out of the config, so the dialog gets the picture's signed address and title,
  // not the record itself.
  open({ image, ...config }: CropConfig): DialogHandle<{ button: ConfirmButton; coords: CropBox }> {
    return dialogs.open(CropDialog, { src: signedAddress(image), title: image.title, ...config })
  },
}

/** Lets the member crop an uploaded picture. Rejects when they close the dialog, or when the server fails. */
export async function openCropImageModal(
  uploadApi: UploadApi,
  image: AttachmentRecord,
  frame: CropFrame = {},
): Promise<AttachmentRecord> {
  const buttons: ConfirmButton[] = [{ id: 'save', text: t('Save', 'attachments'), variant: 'primary' }]
  // The pressed button is not looked at: save is the only one passed in. A rejection here skips
  // the server call.
  const { coords } = await cropImageModal.open({ image, buttons, ...frame }).result
  return uploadApi.cropImage(image, coords)
}

import { signedPath } from '@/common/attachments/attachmentRecord'
import { openCropImageModal } from '@/common/uploads/crop/cropImageModal'
import { pickFiles } from '@/common/uploads/sources/files'
import { sourceChoices } from '@/common/uploads/sources/sourceChoices'
import { uploads } from '@/common/uploads/uploads'
import { t } from '@/i18n/lang'
import { chooseOne } from '@/ui/dialogs/sheets'

export interface GroupPhoto {
  /** A server path, "" for a group without a photo. */
  address: string
  /** The upload ticket of a photo that has not been saved yet. */
  ticket: string | null
  /** Uploads it once more, for when its ticket has expired. */
  renewTicket?: () => Promise<string | null | undefined>
}

/** Lets the member take or pick a photo and crop it. Gives nothing unless they have confirmed the crop. */
export async function chooseGroupPhoto(): Promise<GroupPhoto | undefined> {
  const options = sourceChoices()
    .filter(({ source }) => source !== 'any')
    .map(({ source, ...look }) => ({ ...look, value: source }))
  const source = await chooseOne({ title: t('Add photo', 'chat'), options })
  const [file] = source ? await pickFiles(source, { onePicture: true }) : []
  if (!file) return undefined

  const uploadApi = uploads.getApi('chat/attachment')
  const picture = await uploadApi.doUpload(file)
  const cropped = await openCropImageModal(uploadApi, picture, { ratio: 1, shape: 'circle' })
  const { ticket = null, renewTicket } = uploadApi
  return { address: signedPath(cropped), ticket, renewTicket }
}

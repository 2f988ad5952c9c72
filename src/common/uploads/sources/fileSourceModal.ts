import { t } from '@/i18n/lang'
import { camera } from '@/platform/files/camera'
import { openMenu } from '@/ui/dialogs/sheets'
import type { UploadApi } from '../uploads'
import { pickFiles, type FileSource } from './files'
import { sourceChoices } from './sourceChoices'

/** Lets the member take or pick files and starts their upload, without waiting for it. `onePicture` takes the place of the last. */
export async function uploadFrom(
  source: FileSource,
  uploadApi: UploadApi,
  { onePicture = false } = {},
): Promise<void> {
  const picking = pickFiles(source, { onePicture })
  const isCamera = camera.isAvailable && source === 'camera'
  const files = await (isCamera ? uploadApi.whileTaking(picking) : picking)
  if (onePicture && files.length) uploadApi.cancelAll()
  for (const file of files) uploadApi.attach(file)
}

export const fileSourceModal = {
  /** Asks where a file should come from. Resolves once the member has chosen their files, or none. */
  open(uploadApi?: UploadApi | null): Promise<void> | false {
    if (!uploadApi) return false
    const actions = sourceChoices().map(({ source, ...look }) => ({
      ...look,
      run: () => uploadFrom(source, uploadApi),
    }))
    return openMenu(actions, { title: t('Add attachment', 'attachments') })
  },
}

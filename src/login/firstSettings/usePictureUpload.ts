/*
 * Connects the profile picture upload with the question of who may see the picture. It restores
 * what was kept from an earlier run, then watches the list of uploads; a new last entry opens a
 * dialog naming the zubs whose privacy agreement applies. The answer goes to the caller through
 * `onAnswer`, and the upload object itself is returned.
 */
import { watch } from 'vue'
import { pictureUploadOf } from '@/common/profile/profilePicture'
import { latePicture } from '@/common/uploads/latePicture'
import type { KeptFiles } from '@/common/uploads/uploadedFiles'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ImportantSettings } from '../followUpApi'
import { privacyZubNames } from './steps'

/** The wizard's picture. After each upload the member says whether the zubs may show it. */
export function usePictureUpload(
  settings: ImportantSettings,
  kept: KeptFiles | undefined,
  onAnswer: (mayShow: boolean) => void,
) {
  const uploadApi = pictureUploadOf(toNumber(settings.userID), settings)
  if (kept) uploadApi.restore(kept)
  if (kept?.awaitsPicture) void latePicture.receive()

  async function askWhoMaySee(names: string): Promise<void> {
    onAnswer(
      await askToConfirm({
        headline: t('Profile picture', 'user'),
        text: `${t('Users in the following networks can see your picture:', 'user')} ${names}`,
        cancel: t('Decline', 'user'),
        confirm: t('Accept', 'user'),
      }),
    )
  }

  // The watch is not immediate: it answers to a change of the last upload, not to one present when
  // it is set up.
  watch(
    () => uploadApi.uploaded.at(-1),
    (picture) => {
      const names = privacyZubNames(settings)
      // Without names there is nobody to ask about, so `onAnswer` is not called and the earlier
      // choice stands.
      if (picture && names) void askWhoMaySee(names)
    },
  )

  return uploadApi
}

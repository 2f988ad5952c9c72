import { getSettings, heldSession, type StoredSettings } from '@/core/session/auth'
import { lazy } from '@/lib/detached'
import { camera } from '@/platform/files/camera'
import { offerPicture } from '../form/kept/leftForms'

/** Whose session it was when the app ended. */
let formerSession: Promise<StoredSettings | null> | undefined

/** The picture that a member took while their phone ended the app behind the camera. */
export const latePicture = {
  /** Call it before anybody can log in. */
  start(): void {
    formerSession = getSettings()
  },

  /** Call it after a login. Only the member who took the picture may get it. */
  receive: lazy(async () => {
    const former = await formerSession
    if (former?.user && former.user.ID === heldSession()?.member.ID) camera.onLatePicture(offerPicture)
  }),
}

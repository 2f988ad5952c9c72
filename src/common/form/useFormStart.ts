import { onScopeDispose, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useLoadOnce } from '@/core/http/useLoad'
import type { DeviceFile } from '@/platform/files/camera'
import { useSharedFiles } from '../uploads/sources/intentHandler'
import type { UploadApi } from '../uploads/uploads'

interface FormStartOptions {
  /** Puts the edited item, or the template or draft of a new one, into the form. A failure is shown with a retry. */
  fill: () => Promise<unknown>
  uploadApi: MaybeRefOrGetter<UploadApi>
  /** Taken before there was a form. */
  photos?: readonly DeviceFile[]
}

/** Fills a form when it opens. Photos and shared files wait for that, since it replaces the form's uploads. */
export function useFormStart({ fill, uploadApi, photos = [] }: FormStartOptions) {
  const isFilled = shallowRef(false)
  const whenFilled = new Promise<unknown>((resolve) => watch(isFilled, resolve, { once: true }))
  let isGone = false
  onScopeDispose(() => (isGone = true))

  const waiting = [...photos]
  function attachPhotos(): void {
    if (!isGone) for (const photo of waiting.splice(0)) toValue(uploadApi).attach(photo)
  }

  const start = useLoadOnce(async () => {
    try {
      await fill()
      isFilled.value = true
    } finally {
      // Also to a form that has yet to be filled, so that nobody leaves them behind unseen.
      attachPhotos()
    }
  })
  useSharedFiles(() => (isFilled.value ? toValue(uploadApi) : undefined))

  return { start, isFilled, whenFilled }
}

import { onScopeDispose, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { useLoad } from '@/core/http/useLoad'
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

/** Fills a form when it opens. Only then does it take photos and shared files: filling it replaces its uploads. */
export function useFormStart({ fill, uploadApi, photos = [] }: FormStartOptions) {
  const isFilled = shallowRef(false)
  let settle: () => void = () => undefined
  const whenFilled = new Promise<void>((resolve) => (settle = resolve))
  let isGone = false
  onScopeDispose(() => (isGone = true))

  const start = useLoad(async () => {
    await fill()
    isFilled.value = true
    settle()
    if (!isGone) for (const photo of photos) toValue(uploadApi).attach(photo)
  })
  useSharedFiles(() => (isFilled.value ? toValue(uploadApi) : undefined))

  return { start, isFilled, whenFilled }
}

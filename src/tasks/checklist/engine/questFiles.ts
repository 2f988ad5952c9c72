import { watch } from 'vue'
import { putAside, readAddress } from '@/common/form/kept/keptForms'
import { forgetLeft, leftForms, takeLatePicture, type LeftForm } from '@/common/form/kept/leftForms'
import { toStored, type KeptFiles } from '@/common/uploads/uploadedFiles'
import type { UploadApi } from '@/common/uploads/uploads'
import { detached } from '@/lib/detached'
import { endForm, openForms, sendAlone, type OpenForm } from '@/ui/fields/openForms'

const isUnderWay = ({ awaitsPicture, uploading, queue }: UploadApi) =>
  awaitsPicture || uploading.length + queue.length > 0

/**
 * Keeps the files for a quest until the server has them. What the app has ended with is offered, and so is what has failed once the
 * checklist has been left. `takeFiles` gets it there.
 */
export function keepFiles(
  ID: string,
  title: () => string,
  uploadApi: UploadApi,
  isOnShow: () => boolean,
): void {
  const way = readAddress()
  const files = (): KeptFiles => ({
    unsent: uploadApi.unfinished().map(toStored),
    awaitsPicture: uploadApi.awaitsPicture,
  })
  const keep = (): Omit<LeftForm, 'ID' | 'run'> => ({
    ...way,
    kind: 'files',
    title: title(),
    words: uploadApi
      .unfinished()
      .map((file) => file.title)
      .join(', '),
    state: { fields: {}, names: [], before: {} },
    files: files(),
    live: () => ({ parts: uploadApi, keep: () => ({ files: files() }) }),
  })
  let form: OpenForm | undefined

  function standing(): 'kept' | 'offered' | undefined {
    if (isUnderWay(uploadApi)) return 'kept'
    if (!uploadApi.failed.length) return undefined
    return isOnShow() ? 'kept' : 'offered'
  }
  detached(() =>
    watch(
      standing,
      (now) => {
        if (form) endForm(form)
        forgetLeft(ID)
        form = now && sendAlone({ ID, keep })
        if (!form || now === 'kept') return
        endForm(form)
        putAside(form)
      },
      { immediate: true },
    ),
  )
}

/** Sends what was left of a quest's files again, also what is still on its way for a screen that has been left. */
export function takeFiles(ID: string, openUploads: () => UploadApi): void {
  const isIt = (one: { ID: string }) => one.ID === ID
  const kept = leftForms.value.find(isIt) ?? [...openForms].find(isIt)?.keep?.()
  if (!kept) return
  const { live, files } = kept as LeftForm
  const [former, next] = [live?.().parts as UploadApi | undefined, openUploads()]
  if (former === next) return
  const unsent = former?.unfinished() ?? files?.unsent ?? []
  former?.cancelAll()
  forgetLeft(ID)
  // A failure shows at the quest.
  next.sendAgain(unsent).catch(() => undefined)
  if (!former && files?.awaitsPicture) takeLatePicture((file) => next.attach(file))
}

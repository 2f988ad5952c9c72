import { onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { nfcListener } from '@/core/nfc/nfcListener'
import { smartTagAddress } from '@/core/nfc/tagCode'
import { mobileTagsApi } from './mobileTagsApi'
import type { SmartTagRecord, TagInfo } from './tagRecord'
import { cannotWriteText, writeFailureText } from './writeFailure'

export type TagFormat = ReturnType<typeof useTagFormat>

/** Turns the plain NFC tag that was just read into a smart tag. */
export function useTagFormat({ type, code }: TagInfo, onWritten: (tag: SmartTagRecord) => void) {
  const scanned = nfcListener.getScannedTag(type, code)?.tag
  const tagCouldBeFormated = ref(type !== 'vessup' && Boolean(scanned?.isWritable && scanned.canMakeReadOnly))
  /** Stands for the write that is being waited for. */
  const attempt = shallowRef<symbol>()
  const problem = ref('')
  /** Kept for the next try, so that failed writes do not pile up empty tags. */
  let created: SmartTagRecord | undefined

  async function write(perform: (isWanted: () => boolean) => Promise<void>): Promise<void> {
    problem.value = nfcListener.canWrite ? '' : cannotWriteText()
    if (problem.value) return
    const own = (attempt.value = Symbol())
    const isWanted = () => attempt.value === own
    try {
      await perform(isWanted)
    } catch (failure) {
      if (isWanted()) problem.value = writeFailureText(failure)
    }
    if (isWanted()) attempt.value = undefined
  }

  function tagFormatAbort(): void {
    if (attempt.value) nfcListener.abortWriteMessageToTag()
    attempt.value = undefined
  }
  onScopeDispose(tagFormatAbort)

  return proxyRefs({
    tagCouldBeFormated,
    attempt,
    problem,
    tagFormatAbort,
    decline: () => {
      tagCouldBeFormated.value = false
    },
    fromQR: () => write(() => nfcListener.copyFromQR(() => undefined)),
    asNew: () =>
      write(async (isWanted) => {
        const tag = (created ??= await mobileTagsApi.createEmpty())
        if (!isWanted()) return
        await nfcListener.writeURLToTag(smartTagAddress(tag.code))
        // Also after an abort, which cannot call off a write that the host already has.
        tagCouldBeFormated.value = false
        onWritten(tag)
      }),
  })
}

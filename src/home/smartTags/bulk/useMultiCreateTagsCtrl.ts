import { onScopeDispose, proxyRefs, ref, shallowRef } from 'vue'
import { nfcListener } from '@/core/nfc/nfcListener'
import { smartTagAddress } from '@/core/nfc/tagCode'
import { mobileTagsApi } from '../mobileTagsApi'
import { writeFailureText } from '../writeFailure'

/** Creates one empty smart tag after another, and writes each onto the next NFC tag held to the phone. */
export function useMultiCreateTagsCtrl() {
  const run = shallowRef<{ zubID: number }>()
  /** The codes that this run has written, newest first. They stay in sight after a failure. */
  const written = shallowRef<string[]>([])
  /** The code that waits for its NFC tag. */
  const pending = ref('')
  const problem = ref('')
  /** Created, but not written: the next try takes it, so that failed writes do not pile up empty tags. */
  let spare: { zubID: number; code: string } | undefined

  function stop(): void {
    if (run.value) nfcListener.abortWriteMessageToTag()
    // A write that the phone has already may still end.
    if (pending.value && run.value) spare = undefined
    run.value = undefined
    written.value = []
    pending.value = ''
    problem.value = ''
  }

  async function start(zubID: number): Promise<void> {
    stop()
    const own = (run.value = { zubID })
    const isRunning = () => run.value === own
    try {
      while (isRunning()) {
        const { code } = spare?.zubID === zubID ? spare : await mobileTagsApi.createTag(zubID)
        spare = { zubID, code }
        if (!isRunning()) return
        pending.value = code
        await nfcListener.writeURLToTag(smartTagAddress(code))
        if (!isRunning()) return
        spare = undefined
        pending.value = ''
        written.value = [code, ...written.value]
      }
    } catch (failure) {
      if (!isRunning()) return
      run.value = undefined
      problem.value = writeFailureText(failure)
    }
  }

  onScopeDispose(stop)
  return proxyRefs({ run, written, pending, problem, start, stop })
}

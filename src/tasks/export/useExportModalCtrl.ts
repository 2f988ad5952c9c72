/*
 * Runs an export dialog: it holds the choices, and `save` sends them, turns the answer into a
 * file, stores it and then calls `onDone`. The zub is settled at setup as the first of the
 * member's sorted ones.
 */
import { computed, proxyRefs, reactive } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { saveFile } from '@/core/files/saveFile'
import { ajax } from '@/core/http/ajax'
import { user } from '@/core/session/user'
import { exportFile } from './exportFile'
import { exportRequest, initialChoices, offeredColumns, type ExportSubject } from './exportRequest'

export function useExportModalCtrl(subject: ExportSubject, onDone: () => void) {
  const [modalZub] = user.getSortedZubs()
  const choices = reactive(initialChoices(subject))

  const { run: save, isBusy } = useAction(async () => {
    if (!modalZub) return
    const { endpoint, body } = exportRequest(subject, choices, modalZub)
    // `exportFile` throws on a refusal, so neither the saving nor `onDone` follows.
    const file = exportFile(subject, await ajax(endpoint).post(body))
    await saveFile(file.name, file)
    onDone()
  })

  return proxyRefs({
    modalZub,
    choices,
    columns: computed(() => offeredColumns(subject, modalZub ?? {})),
    save,
    isBusy,
  })
}

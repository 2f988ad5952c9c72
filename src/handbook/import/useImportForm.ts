import { ref } from 'vue'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { t } from '@/i18n/lang'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { toast } from '@/ui/toast/toast'

interface ImportForm<Field extends string> {
  /** Whether each field that the import needs is filled in. */
  given: () => Record<Field, boolean>
  /** Asked before anything else. */
  isReady?: () => boolean | Promise<boolean>
  send: () => Promise<unknown>
  leave: () => void
}

/** What the imports share: one request at a time, and a form that closes only once the server has taken it. */
export function useImportForm<Field extends string>({
  given,
  isReady = () => true,
  send,
  leave,
}: ImportForm<Field>) {
  const submitted = ref(false)
  useLossPreventer({ isDirty: () => Object.values(given()).includes(true) })

  const { submit, isSaving } = useFormSubmit({
    async isValid() {
      if (!(await isReady())) return false
      submitted.value = true
      return !Object.values(given()).includes(false)
    },
    send,
    leave() {
      toast.success(t('The articles are being imported.', 'article'))
      leave()
    },
  })

  return {
    errorOf: (field: Field) =>
      submitted.value && !given()[field] ? t('This field is required!', 'tasks') : undefined,
    submit,
    isSaving,
  }
}

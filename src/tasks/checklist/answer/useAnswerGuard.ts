import type { Ref } from 'vue'
import { t } from '@/i18n/lang'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import type { ChecklistApi } from '../engine/ChecklistApi'

/** Answers wait on the phone for the network, but files do not, nor does what a field cannot read. */
export function useAnswerGuard(clApi: Readonly<Ref<ChecklistApi | undefined>>) {
  return useLossPreventer(() => ({
    isDirty: () => clApi.value?.hasFailedFiles() ?? false,
    hintText: t('Do you want to discard your changes?', 'mobileApp'),
  }))
}

import { t } from '@/i18n/lang'
import { useLossPreventer } from '@/shell/form/lossPreventer'

/** Answers and their files wait on the phone for the network. What a field cannot read does not. */
export const useAnswerGuard = () =>
  useLossPreventer({
    isDirty: () => false,
    hintText: t('Do you want to discard your changes?', 'mobileApp'),
  })

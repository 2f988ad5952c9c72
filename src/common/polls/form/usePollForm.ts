import { computed, ref } from 'vue'
import { t } from '@/i18n/lang'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { useFormSubmit } from '../../form/useFormSubmit'
import type { PollApi } from '../pollApi'
import type { PollRecord } from '../pollRecord'
import { findErrors, toModalPoll, VOTERS, type ModalPoll } from './modalPoll'

export interface PollFormProps {
  api: PollApi
  /** None for a new one. */
  poll?: PollRecord
  zubId: number
  allowToAll: boolean
}

export function usePollForm({ api, poll, allowToAll }: PollFormProps, onSaved: (saved: ModalPoll) => void) {
  const modalPoll = ref(toModalPoll(poll))
  const untouched = JSON.stringify(modalPoll.value)
  const showsMore = ref(false)
  const hasTried = ref(false)
  const errors = computed(() => (hasTried.value ? findErrors(modalPoll.value) : undefined))

  const voterOptions = computed(() =>
    [
      poll !== undefined && { value: VOTERS.unchanged, label: t('The same as before', 'poll') },
      { value: VOTERS.recipientsOfPost, label: t('The recipients of the post', 'poll') },
      allowToAll && { value: VOTERS.everybody, label: t('Everybody', 'poll') },
      { value: VOTERS.chosen, label: t('Selected users and groups', 'poll') },
    ].filter((option) => option !== false),
  )

  useLossPreventer({ isDirty: () => JSON.stringify(modalPoll.value) !== untouched })

  const { submit: save, isSaving } = useFormSubmit({
    isValid() {
      hasTried.value = true
      const found = findErrors(modalPoll.value)
      showsMore.value ||= found.reminderDeadline
      return !Object.values(found).some(Boolean)
    },
    send: () => (poll ? api.edit(modalPoll.value) : api.create(modalPoll.value)),
    leave: () => onSaved(modalPoll.value),
  })

  return { modalPoll, errors, showsMore, voterOptions, save, isSaving }
}

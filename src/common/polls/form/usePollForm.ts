/*
 * Holds the state of the form that creates or edits a poll, and runs its saving. The fields sit in
 * one ref, `modalPoll`, which the input guard, the error check, the vote warning and both requests
 * read. `save` comes from `useFormSubmit`, which works through the callbacks given here: check the
 * fields, catch up with the stored poll, send, and then leave or report the failure.
 */
import { computed, ref } from 'vue'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { onlyEntry } from '../../sending/newEntry'
import { useFormSubmit } from '../../form/useFormSubmit'
import { useInputGuard } from '../../form/useInputGuard'
import { readAgain } from '../../sending/readAgain'
import { useActionFailure } from '../../item/useItemAction'
import type { PollApi } from '../pollApi'
import type { PollRecord } from '../pollRecord'
import { pollInWords } from './inWords'
import { findErrors, resetVotes, toModalPoll, VOTERS, type ModalPoll } from './modalPoll'

export interface PollFormProps {
  api: PollApi
  /** None for a new one. */
  poll?: PollRecord
  zubId: number
  allowToAll: boolean
  /** What the post has by then. */
  readPoll: () => Promise<PollRecord | undefined>
}

export function usePollForm(
  { api, poll, allowToAll, readPoll }: PollFormProps,
  onSaved: (saved: ModalPoll) => void,
) {
  const modalPoll = ref(toModalPoll(poll))
  const input = useInputGuard(() => modalPoll.value, {
    inWords: pollInWords,
    choice: ['choiceOption', 'choice'],
  })
  const showsMore = ref(false)
  const hasTried = ref(false)
  // Stays undefined until the first try to save, and from then on follows each change of the
  // fields.
  const errors = computed(() => (hasTried.value ? findErrors(modalPoll.value) : undefined))

  // An option whose condition fails is `false` and gets filtered out. A new poll without
  // `allowToAll` is thus left with two: the recipients of the post, and the chosen ones.
  const voterOptions = computed(() =>
    [
      poll !== undefined && { value: VOTERS.unchanged, label: t('The same as before', 'poll') },
      { value: VOTERS.recipientsOfPost, label: t('The recipients of the post', 'poll') },
      allowToAll && { value: VOTERS.everybody, label: t('Everybody', 'poll') },
      { value: VOTERS.chosen, label: t('Selected users and groups', 'poll') },
    ].filter((option) => option !== false),
  )

  async function catchUp(): Promise<void> {
    if (!poll) return
    const now = await readAgain(readPoll(), ({ ID }) => ID === poll.ID)
    // Has to be read before the stored poll is merged in, since the merge can change the outcome.
    // False before and true after throws; true both times goes on, as the warning was already on
    // show.
    const wasTold = resetVotes(modalPoll.value)
    input.catchUp(toModalPoll(now))
    // The form warns of this, but did not when it was sent.
    if (resetVotes(modalPoll.value) && !wasTold)
      throw new WordedFailure(t('With these changes all votes cast so far will be deleted.', 'poll'))
  }

  const tellFailure = useActionFailure()
  const { submit: save, isSaving } = useFormSubmit({
    isValid() {
      hasTried.value = true
      const found = findErrors(modalPoll.value)
      // Errors in these three must not stay hidden, so they open the further fields. `||=` never
      // closes them again.
      showsMore.value ||= found.deadline || found.reminder || found.reminderDeadline
      return !Object.values(found).some(Boolean)
    },
    catchUp,
    newest: () => (poll ? undefined : onlyEntry(readPoll, ({ title }) => title)),
    // Creates only if there is neither a known poll nor an arrived one; otherwise a repeated save
    // could give the post a second poll.
    send: (arrived) => ((poll ?? arrived) ? api.edit(modalPoll.value) : api.create(modalPoll.value)),
    onFailure(failure) {
      // A colleague may have changed or deleted the poll that the post below still shows.
      rootBus.emit('readAnew', 'outdated')
      tellFailure(failure)
    },
    leave: () => onSaved(modalPoll.value),
  })

  return { modalPoll, errors, showsMore, voterOptions, save, isSaving }
}

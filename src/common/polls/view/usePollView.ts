import { Pencil, Trash2 } from 'lucide'
import { computed, shallowRef, watch } from 'vue'
import { thereIf, unclear } from '@/core/errors/outcome'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { isSame } from '@/lib/collections/keepSame'
import { isUser } from '@/shell/members/memberFacts'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { ensureAsShown, readAgain, readsSame } from '../../sending/readAgain'
import { useItemAction } from '../../item/useItemAction'
import { poll as pollClient } from '../poll'
import type { PollBase } from '../pollApi'
import { isPast, select, stillPicked, type PollAnswer, type PollRecord } from '../pollRecord'
import VotedSheet from './VotedSheet.vue'
import VotesSheet from './VotesSheet.vue'

export interface PollViewProps {
  /** As the member reads it, which may be in translation. */
  poll: PollRecord
  /** As it is stored, for the form that changes it. */
  stored: PollRecord
  /** As the post has it by then. */
  readPoll: () => Promise<PollRecord | undefined>
  controllerBase: PollBase
  subjectId: number
  subjectZubId: number
  /** The member's right to edit the post. The poll's author needs none. */
  mayEdit?: boolean
  /** Whether everybody in the zub can read the post. */
  readPublic?: boolean
}

const ownVotes = ({ replies }: PollRecord) =>
  replies.filter(({ userID }) => isUser(userID)).map(({ answerID }) => answerID)

export function usePollView(
  props: Readonly<PollViewProps>,
  tell: Record<'voted' | 'edited' | 'deleted' | 'closed', () => void>,
) {
  const client = computed(() => pollClient(props.controllerBase, props.subjectId))
  const ownAnswerIDs = computed(() => ownVotes(props.poll))
  const hasVoted = computed(
    () => ownAnswerIDs.value.length > 0 || props.poll.recipients.answered.some(isUser),
  )
  const isClosed = computed(() => isPast(props.poll.deadline))
  // What is on show now counts as the result.
  watch(isClosed, (hasClosed) => hasClosed && tell.closed())
  const mayVote = computed(() => !isClosed.value && props.poll.recipients.all.includes(user.get().ID))

  /** The picks that are not sent yet, as they were read. They outlast a reload of the post that leaves them as they are. */
  const picks = shallowRef<readonly PollAnswer[]>()
  const ticked = computed(() => stillPicked(picks.value ?? [], props.stored))
  function pick(IDs: readonly number[]): void {
    picks.value = props.stored.answers.filter(({ ID }) => IDs.includes(ID))
  }
  const isVoting = computed(() => mayVote.value && (!hasVoted.value || picks.value !== undefined))

  const voting = useItemAction({
    ask: () => Promise.resolve(ticked.value),
    /** The vote goes to the question and the answers that its member has read. */
    catchUp(_, votes) {
      const shown = props.stored
      return ensureAsShown(
        readAgain(props.readPoll(), ({ ID }) => ID === shown.ID),
        {
          isSame: (now) =>
            readsSame(now, shown, ['title', 'text']) &&
            stillPicked(picks.value ?? [], now).length === votes.length,
        },
      )
    },
    isRepeatable: true,
    send: (_, votes): Promise<unknown> => client.value.vote(props.poll.ID, votes),
    /** An anonymous poll may not tell even its voter what they have picked. */
    async findOut(_, votes) {
      if (props.stored.anonymous) return unclear
      const now = await props.readPoll()
      return thereIf(now !== undefined && isSame(ownVotes(now).toSorted(), votes.toSorted()))
    },
    after() {
      picks.value = undefined
      tell.voted()
    },
  })

  const deletion = useItemAction({
    ask: () =>
      askToConfirm({
        headline: t('Delete this poll', 'poll'),
        text: t('Really delete this poll for EVERYONE?', 'poll'),
        cancel: t('Cancel', 'poll'),
        confirm: t('Delete', 'poll'),
        danger: true,
      }),
    send: () => client.value.deletePoll(props.poll.ID),
    after: tell.deleted,
  })

  async function openEditPollModal(): Promise<void> {
    const { stored, subjectZubId, readPublic: allowToAll, readPoll } = props
    const dialog = client.value.openModal(stored, subjectZubId, { allowToAll, readPoll })
    if (await unlessDismissed(dialog)) tell.edited()
  }

  const menu = computed(() =>
    props.mayEdit || isUser(props.poll.createrID)
      ? [
          { label: t('Edit poll', 'poll'), icon: Pencil, run: openEditPollModal },
          { label: t('Delete this poll', 'poll'), icon: Trash2, danger: true, run: () => deletion.run() },
        ]
      : [],
  )

  return {
    ownAnswerIDs,
    hasVoted,
    isClosed,
    mayVote,
    isVoting,
    ticked,
    isBusy: computed(() => voting.isBusy),
    menu,
    vote: () => voting.run(),
    select: (answerID: number) => {
      pick(select(ticked.value, answerID, props.poll.choice))
    },
    changeVote: () => {
      pick(ownAnswerIDs.value)
    },
    keepVote: () => {
      picks.value = undefined
    },
    openVotedModal: () => void dialogs.open(VotedSheet, { poll: props.poll, api: client.value }),
    openVotesModal: (answer: PollAnswer) => void dialogs.open(VotesSheet, { poll: props.poll, answer }),
  }
}

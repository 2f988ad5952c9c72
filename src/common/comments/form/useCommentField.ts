import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { userService } from '@/core/members/userService'
import { t } from '@/i18n/lang'
import { isUser } from '@/shell/members/memberFacts'
import { mentionHtml } from '../../editor/mentions/mention'
import { useThreadField } from '../../editor/useThreadField'
import { wordsOnTheirWay } from '../../form/kept/keptForms'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import { takeEarlierDraft } from './earlierDraft'
import { useCommentForm, type ArrivedComment, type CommentTarget, type OpenComment } from './useCommentForm'

/** The field under a thread. While a comment is on its way, the next one can be written there. */
export function useCommentField(api: CommentApi) {
  /** The last new one that has arrived. On a slow line, the thread is read only some time after that. */
  const arrived = shallowRef<ArrivedComment>()
  const field = useThreadField(api.getAddress, (place) =>
    useCommentForm(api, place, (comment) => (arrived.value = comment)),
  )
  const { form: comment, focusRequests } = field
  void takeEarlierDraft(api, comment)
  // Once and for all: the member may delete it again.
  watch(
    () => arrived.value && api.newestID > arrived.value.newestBefore,
    (isShown) => isShown && (arrived.value = undefined),
  )
  const onItsWay = shallowRef<OpenComment>()

  const canWrite = computed(() => {
    const { allowComment, disableCommentForm } = api.options
    return allowComment && !disableCommentForm && !api.messenger.deactivateCommentBox && !api.closed
  })

  /** What is answered may have been changed since. */
  const target = computed(() => {
    const { target: chosen } = comment.value.fields
    return chosen?.isEdit === false ? { ...chosen, comment: api.latest(chosen.comment) } : chosen
  })

  async function send(): Promise<void> {
    const sent = comment.value
    if (onItsWay.value || !sent.isReadyOrAsks(send)) return
    onItsWay.value = sent
    field.takeNext()
    await sent.submit()
    onItsWay.value = undefined
    if (sent.isOver) return
    // Whoever had begun the next one has been asked about the failure.
    if (comment.value.isBegun) sent.end()
    else field.turnTo(sent)
  }

  async function startOver(target: CommentTarget, question: string): Promise<void> {
    if (!(await comment.value.giveUp(question))) return
    field.turnTo()
    comment.value.begin(target)
    focusRequests.value++
  }

  /** As it will be once its last edit, which is still on its way, has arrived. */
  function latestOf(edited: CommentRecord): CommentRecord {
    const { text, target } = onItsWay.value?.fields ?? {}
    const isSame = target?.isEdit && target.comment.ID === edited.ID
    return isSame && text !== undefined ? { ...edited, text } : edited
  }

  const editComment = (edited: CommentRecord) =>
    startOver(
      { comment: latestOf(edited), isEdit: true },
      t(
        'You have an other unsaved comment. Do you really want to start editing and discard your current comment?',
        'comments',
      ),
    )

  /** The answer to a reply stands under the same top-level comment, so a mention says whom it is for. */
  async function replyComment(answered: CommentRecord): Promise<void> {
    const target = { comment: answered, isEdit: false }
    const question = t(
      'You have an other unsaved comment. Do you really want to start replying and discard your current comment?',
      'comments',
    )
    await startOver(target, question)
    const { fields, input } = comment.value
    const { isReplyTo, createrID } = answered
    if (fields.target !== target || !isReplyTo || !createrID || isUser(createrID)) return
    const author = await userService.getUser(createrID).catch(() => undefined)
    if (!author || comment.value.fields !== fields) return
    input.fill(() => (fields.text = `<p>${mentionHtml(author)}</p>`))
    focusRequests.value++
  }

  return proxyRefs({
    /** The one that is being written. */
    comment,
    target,
    onItsWay,
    /** The words of the one that is on its way, also if the member has left the thread since. */
    sentWords: computed(() => onItsWay.value?.excerpt() ?? wordsOnTheirWay(api.getAddress())),
    /** The words of one that has arrived, and that the thread does not show yet. */
    arrivedWords: computed(() => arrived.value?.words),
    focusRequests,
    canWrite,
    /** What has been written stays in sight even if the thread is closed meanwhile. */
    isShown: computed(() => canWrite.value || comment.value.isBegun || onItsWay.value !== undefined),
    refill: field.refill,
    send,
    editComment,
    replyComment,
    cancel: () => comment.value.giveUp(),
  })
}

export type CommentFieldState = ReturnType<typeof useCommentField>

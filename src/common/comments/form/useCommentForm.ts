import { computed, getCurrentScope, onScopeDispose, proxyRefs, ref, shallowRef, watch } from 'vue'
import { userService } from '@/core/members/userService'
import { t } from '@/i18n/lang'
import { isUser } from '@/shell/members/memberFacts'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { secondTap } from '@/ui/gestures/secondTap'
import { mentionHtml } from '../../editor/mentions/mention'
import { whenBack } from '../../editor/useWrittenForm'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import { addressOf, type CommentTarget } from './commentDraft'
import { openComment, type OpenComment } from './openComment'

/** The field under a thread. While a comment is on its way, the next one can be written there. */
export function useCommentForm(api: CommentApi, dialog?: OpenDialog) {
  const scope = getCurrentScope()
  const comment = shallowRef(open())
  const onItsWay = shallowRef<OpenComment>()
  const focusRequests = ref(0)
  onScopeDispose(() => [comment.value, onItsWay.value].forEach((one) => one?.leave()))

  const canWrite = computed(() => {
    const { allowComment, disableCommentForm } = api.options
    return allowComment && !disableCommentForm && !api.messenger.deactivateCommentBox && !api.closed
  })

  function open(): OpenComment {
    const opened: OpenComment = openComment(api, {
      dialog,
      hasNext: () => opened !== comment.value && comment.value.isBegun,
      onDiscard: () => opened === comment.value && scope?.active && reset(),
    })
    return opened
  }

  /** Gives up what stands in the field, which goes on with what else waits in the thread. */
  function reset(): void {
    comment.value.uploadApi.cancelAll()
    comment.value.end()
    comment.value = open()
  }
  whenBack(addressOf(api), () => !comment.value.isBegun, reset)

  async function send(): Promise<void> {
    const sent = comment.value
    if (onItsWay.value || !sent.goesOut(send)) return
    // The field shrinks, and something else may come under the finger.
    void secondTap.keepOut({ isSent: true })
    onItsWay.value = sent
    comment.value = open()
    await sent.submit()
    const isSaved = sent.open.phase === 'saved'
    // The second half of a double tap does not mean what has waited in the thread, and stands there now.
    if (isSaved && comment.value.isBegun)
      await new Promise((resolve) => watch(() => secondTap.isKeptOut, resolve, { once: true }))
    onItsWay.value = undefined
    // Whoever had begun the next one has been asked about a failure.
    if (isSaved || comment.value.isBegun) sent.end()
    else {
      comment.value.end()
      comment.value = sent
    }
  }

  /** Empties the field, unless the member wants to keep what they have written there. */
  async function giveUp(question?: string): Promise<boolean> {
    const isSure = await comment.value.mayEnd(question)
    if (isSure) reset()
    return isSure
  }

  async function startOver(target: CommentTarget, question: string): Promise<void> {
    while (comment.value.hasUnsent || comment.value.wasSent) {
      if (!(await giveUp(question))) return
      // An older one may have waited in the thread behind it.
      await comment.value.whenResumed
    }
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
    const mention = () =>
      (fields.text = (fields.text || '<p></p>').replace(/^(<p>)?/, (start) => start + mentionHtml(author)))
    if (fields.text) mention()
    else input.fill(mention)
    focusRequests.value++
  }

  return proxyRefs({
    /** The one that is being written. */
    comment,
    onItsWay,
    /** Rises whenever the field should take the focus, with the caret at its end. */
    focusRequests,
    canWrite,
    /** What has been written stays in sight even if the thread is closed meanwhile. */
    isShown: computed(() => canWrite.value || comment.value.isBegun || onItsWay.value !== undefined),
    send,
    editComment,
    replyComment,
    cancel: () => giveUp(),
    reset,
  })
}

export type CommentFormState = ReturnType<typeof useCommentForm>

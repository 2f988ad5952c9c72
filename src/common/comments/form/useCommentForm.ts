import { computed, getCurrentScope, onScopeDispose, proxyRefs, ref, shallowRef, watch } from 'vue'
import { userService } from '@/core/members/userService'
import { t } from '@/i18n/lang'
import { isUser } from '@/shell/members/memberFacts'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { OpenDialog } from '@/ui/dialogs/dialogs'
import { secondTap } from '@/ui/gestures/secondTap'
import { mentionHtml } from '../../editor/mentions/mention'
import { leftAt } from '../../editor/useWrittenForm'
import { forgetLeft } from '../../form/leftForms'
import { useDeviceDraft } from '../../uploads/deviceDraft'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import { addressOf, commentDraftOf } from './commentDraft'
import { openComment, type CommentTarget, type OpenComment } from './openComment'

/** The field under a thread. While a comment is on its way, the next one can be written there. */
export function useCommentForm(api: CommentApi, dialog?: OpenDialog) {
  const scope = getCurrentScope()
  const draft = commentDraftOf(api)
  const comment = shallowRef(open())
  const onItsWay = shallowRef<OpenComment>()
  const focusRequests = ref(0)

  const canWrite = computed(() => {
    const { allowComment, disableCommentForm } = api.options
    return allowComment && !disableCommentForm && !api.messenger.deactivateCommentBox && !api.closed
  })
  const isBegun = () => comment.value.hasUnsent || comment.value.fields.target !== undefined

  const keep = useDeviceDraft(
    () => draft,
    () => {
      const { wasSent, hasUnsent, fields, uploadApi } = comment.value
      const target = fields.target && { ID: fields.target.comment.ID, isEdit: fields.target.isEdit }
      return wasSent ? undefined : { text: fields.text, uploadApi, hasUnsent, context: { target } }
    },
  )
  onScopeDispose(() => [comment.value, onItsWay.value].forEach((one) => one?.leave()))

  function open(target?: CommentTarget): OpenComment {
    const opened: OpenComment = openComment(
      api,
      {
        dialog,
        hasNext: () => opened !== comment.value && isBegun(),
        keep: () => keep(),
        discard: () => discard(opened),
      },
      target,
    )
    return opened
  }

  /** Gives up what stands in the field. */
  function replaceBy(next: OpenComment): void {
    comment.value.uploadApi.cancelAll()
    if (!comment.value.wasSent) draft.remove()
    put(next)
  }

  function discard(given: OpenComment): void {
    forgetLeft(given.open.ID)
    if (given !== comment.value) return
    if (scope?.active) replaceBy(open())
    else if (!given.wasSent) draft.remove()
  }

  function put(next: OpenComment): void {
    comment.value.end()
    comment.value = next
  }

  /** An empty field goes on with what waits in the thread. */
  async function goOn(): Promise<void> {
    const empty = comment.value
    const kept = isBegun() ? undefined : await draft.read()
    if (!kept || comment.value !== empty || isBegun()) return
    const target = api.conversations
      .flatMap((conversation) => [conversation.comment, ...conversation.replies])
      .find(({ ID }) => ID === kept.target?.ID)
    if (target) put(open({ comment: target, isEdit: kept.target?.isEdit ?? false }))
    const { fields, uploadApi, open: form } = comment.value
    fields.text = kept.text
    comment.value.uploadApi = draft.takeFiles(kept, uploadApi)
    if (!kept.isInDoubt) return
    form.isInDoubt = true
    draft.remove()
  }
  watch(comment, goOn, { immediate: true })
  watch(
    () => !isBegun() && leftAt(addressOf(api)) !== undefined,
    (hasLeft) => hasLeft && put(open()),
  )

  function moveOn(phase: OpenComment['open']['phase']): void {
    if (phase !== 'sending') return
    // The field shrinks, and something else may come under the finger.
    void secondTap.keepOut({ isSent: true })
    onItsWay.value = comment.value
    if (!comment.value.wasSent) draft.remove()
    comment.value = open()
  }
  watch(() => comment.value.open.phase, moveOn, { flush: 'sync' })

  async function send(): Promise<void> {
    const sent = comment.value
    if (onItsWay.value) return
    const hasArrived = await sent.send()
    if (comment.value === sent) return
    onItsWay.value = undefined
    // Whoever had begun the next one has been asked about a failure.
    if (hasArrived || isBegun()) sent.end()
    else replaceBy(sent)
  }

  /** Empties the field, unless the member wants to keep what they have written there. */
  async function giveUp(question: string): Promise<boolean> {
    const isSure =
      !comment.value.hasUnsent ||
      (await askToConfirm({
        headline: t('Unsaved comment', 'comments'),
        text: question,
        cancel: t('Cancel', 'comments'),
        confirm: t('Discard', 'comments'),
        danger: true,
      }))
    if (isSure) replaceBy(open())
    return isSure
  }

  async function startOver(target: CommentTarget, question: string): Promise<void> {
    while (comment.value.hasUnsent || comment.value.wasSent) {
      if (!(await giveUp(question))) return
      // An older one may have waited in the thread behind it.
      await goOn()
    }
    replaceBy(open(target))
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
    isShown: computed(() => canWrite.value || isBegun() || onItsWay.value !== undefined),
    send,
    editComment,
    replyComment,
    cancel: () => giveUp(t('Do you want to discard your changes?', 'mobileApp')),
    reset: () => replaceBy(open()),
  })
}

export type CommentFormState = ReturnType<typeof useCommentForm>

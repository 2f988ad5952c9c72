import { computed, nextTick, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { useAction } from '@/core/errors/useAction'
import { userService } from '@/core/members/userService'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { isUser } from '@/shell/members/memberFacts'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { secondTap } from '@/ui/gestures/secondTap'
import { textOnOneLine } from '@/ui/markup/inert'
import { toast } from '@/ui/toast/toast'
import { mentionHtml } from '../../editor/mentions/mention'
import { filesIn } from '../../form/formInput'
import { createOnce, type ReadNewest } from '../../form/sendOnce'
import { tellMissingFiles } from '../../uploads/uploadFailure'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import { commentDraftOf } from './commentDraft'
import { cutMarkup, hasCommentText, writtenSince } from './commentText'
import { expectFiles } from './sentFiles'
import { useUnsentComment } from './useUnsentComment'

/** The member's own in the thread on show. */
const newestComments = (api: CommentApi): ReadNewest<CommentRecord> =>
  async function read() {
    const before = api.commentPool
    await api.options.reload?.()
    await nextTick()
    // Each read brings a new pool, if the item has one.
    if (before && api.commentPool === before) throw new LostAnswer(undefined)
    return api.conversations
      .flatMap(({ comment, replies }) => [comment, ...replies])
      .filter(({ createrID }) => createrID && isUser(createrID))
      .map((comment) => ({
        ID: comment.ID,
        title: textOnOneLine(comment.text) || comment.attachements.map(({ title }) => title).join(', '),
        time: comment.createTime,
        saved: comment,
      }))
  }

/** The one comment that is being written under a thread: a new one, a reply or an edit. */
export function useCommentForm(api: CommentApi) {
  const draft = commentDraftOf(api)
  const text = ref('')
  const heldUploads = draft.takeUploads()
  const uploadApi = shallowRef(heldUploads ? api.setUploadApi(heldUploads) : api.renewUploadApi())
  const chosen = shallowRef<{ comment: CommentRecord; isEdit: boolean }>()
  const failure = shallowRef<unknown>()
  const doubt = reactive({ isInDoubt: false })
  const focusRequests = ref(0)

  const editedComment = computed(() => (chosen.value?.isEdit ? chosen.value.comment : undefined))
  const hasContent = computed(() => {
    const { visible, uploading } = uploadApi.value
    return hasCommentText(text.value) || visible.length + uploading.length > 0
  })
  /** A file that has failed cannot be sent, but must not be lost unasked either. */
  const hasUnsent = computed(
    () => hasContent.value || uploadApi.value.failed.length > 0 || uploadApi.value.awaitsPicture,
  )
  const canWrite = computed(() => {
    const { allowComment, disableCommentForm } = api.options
    return allowComment && !disableCommentForm && !api.messenger.deactivateCommentBox && !api.closed
  })

  watch(text, (html) => (text.value = cutMarkup(html, toNumber(api.editorApi.charCount))))
  watch(hasUnsent, (has) => {
    if (!has) draft.remove()
  })

  let isGone = false

  function begin(next?: typeof chosen.value): void {
    const edited = next?.isEdit ? next.comment : undefined
    chosen.value = next
    text.value = edited?.text ?? ''
    uploadApi.value.cancelAll()
    uploadApi.value = api.renewUploadApi(edited)
    failure.value = undefined
    doubt.isInDoubt = false
    api.editorApi.infos = []
  }

  function reset(): void {
    if (isGone) {
      // `api` belongs to the next form by now.
      text.value = ''
      uploadApi.value.reset()
    } else begin()
    draft.remove()
  }

  let sentText = ''

  const sendOnce = createOnce({
    input: { contents: () => ({ text: text.value, files: filesIn(uploadApi.value) }) },
    doubt,
    newest: () => (editedComment.value ? undefined : newestComments(api)),
    async send(arrived) {
      const { comment, isEdit } = chosen.value ?? {}
      const edited = editedComment.value ?? arrived?.saved
      api.editorApi.infos = []
      const compareFiles = expectFiles(api, edited)
      sentText = text.value
      await api.saveComment({
        text: sentText,
        ID: edited?.ID,
        reply: isEdit ? comment?.isReplyTo : (comment?.isReplyTo ?? comment?.ID),
      })
      compareFiles()
    },
  })

  const { run: save, isBusy: sending } = useAction(
    async () => {
      try {
        const found = await sendOnce()
        if (found) tellMissingFiles(uploadApi.value.uploaded, found.attachements)
      } catch (reason) {
        failure.value = undefined
        if (reason instanceof LostAnswer) uploadApi.value.noteLostSave()
        if (isGone) keepBeyond()
        throw reason
      }
      const next = writtenSince(sentText, text.value)
      reset()
      if (hasCommentText(next)) {
        text.value = next
        if (isGone) keepBeyond()
      }
      void secondTap.keepOut({ isSent: true })
    },
    (reason) => {
      failure.value = reason
      if (isGone) toast.error(t('Your comment was not sent.', 'comments'))
    },
  )

  async function send(): Promise<void> {
    if (sending.value || !hasContent.value) return
    await (uploadApi.value.isComplete() ? save() : uploadApi.value.notReadyAlert(send))
  }

  async function mayStartOver(question: string): Promise<boolean> {
    if (sending.value) return false
    if (!hasUnsent.value) return true
    const isSure = await askToConfirm({
      headline: t('Unsaved comment', 'comments'),
      text: question,
      cancel: t('Cancel', 'comments'),
      confirm: t('Discard', 'comments'),
      danger: true,
    })
    if (isSure) draft.remove()
    return isSure
  }

  async function editComment(comment: CommentRecord): Promise<void> {
    const question = t(
      'You have an other unsaved comment. Do you really want to start editing and discard your current comment?',
      'comments',
    )
    if (!(await mayStartOver(question))) return
    begin({ comment, isEdit: true })
    focusRequests.value++
  }

  /** The answer to a reply stands under the same top-level comment, so a mention says whom it is for. */
  async function replyComment(comment: CommentRecord): Promise<void> {
    const question = t(
      'You have an other unsaved comment. Do you really want to start replying and discard your current comment?',
      'comments',
    )
    if (!(await mayStartOver(question))) return
    const answer = { comment, isEdit: false }
    begin(answer)
    focusRequests.value++
    if (!comment.isReplyTo || !comment.createrID || isUser(comment.createrID)) return
    const author = await userService.getUser(comment.createrID).catch(() => undefined)
    if (author && chosen.value === answer) {
      text.value = (text.value || '<p></p>').replace(/^(<p>)?/, (start) => start + mentionHtml(author))
      focusRequests.value++
    }
  }

  const contextOf = (target = chosen.value) => ({
    target: target && { ID: target.comment.ID, isEdit: target.isEdit },
    // The app may end while the comment is on its way.
    isInDoubt: doubt.isInDoubt || (sending.value && !isGone),
  })
  const keep = () => draft.write(text.value, uploadApi.value, contextOf())

  function takeUp(kept: NonNullable<Awaited<ReturnType<typeof draft.read>>>): void {
    const comment = api.conversations
      .flatMap((conversation) => [conversation.comment, ...conversation.replies])
      .find(({ ID }) => ID === kept.target?.ID)
    const target = kept.target && comment && { comment, isEdit: kept.target.isEdit }
    if (heldUploads) chosen.value = target
    else {
      begin(target)
      uploadApi.value.restore(kept)
    }
    text.value = kept.text
    doubt.isInDoubt = kept.isInDoubt ?? false
  }

  void draft.read().then((kept) => {
    if (kept && (heldUploads || !hasUnsent.value)) takeUp(kept)
  })

  /** The form may go without a question, as when its list is read anew. */
  function keepBeyond(): void {
    if (!hasUnsent.value || userCore.isCleared()) return
    keep()
    draft.holdUploads(uploadApi.value, contextOf())
  }
  onScopeDispose(() => {
    isGone = true
    // A comment on its way is kept only if it does not arrive.
    if (!sending.value) keepBeyond()
  })

  useUnsentComment({
    excerpt: () => {
      const files = [...uploadApi.value.uploaded, ...uploadApi.value.unfinished()]
      return textOnOneLine(text.value) || files.map(({ title }) => title).join(', ')
    },
    hasContent: () => hasUnsent.value,
    offersDraft: () => !chosen.value,
    keep,
    discard: reset,
  })

  return reactive({
    text,
    uploadApi,
    failure,
    /** Rises whenever the field should take the focus, with the caret at its end. */
    focusRequests,
    sending,
    hasContent,
    canWrite,
    editedComment,
    /** The comment that is being answered or edited. */
    target: computed(() => chosen.value?.comment),
    /** What has been written stays in sight even if the thread is closed meanwhile. */
    isShown: computed(() => canWrite.value || hasUnsent.value || chosen.value !== undefined),
    send,
    editComment,
    replyComment,
    reset,
    setText: (html: string | null): void => {
      text.value = html ?? ''
    },
  })
}

export type CommentFormState = ReturnType<typeof useCommentForm>

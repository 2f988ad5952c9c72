import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { userService } from '@/core/members/userService'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { isUser } from '@/shell/members/memberFacts'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { AttachmentRecord } from '../../attachments/attachmentRecord'
import { mentionHtml } from '../../editor/mentions/mention'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import { commentDraftOf, type CommentDraft } from './commentDraft'
import { cutMarkup, hasCommentText } from './commentText'
import { useSentFiles } from './useSentFiles'
import { useUnsentComment } from './useUnsentComment'

/** The one comment that is being written under a thread: a new one, a reply or an edit. */
export function useCommentForm(api: CommentApi) {
  const draft = commentDraftOf(api)
  const text = ref('')
  const uploadApi = shallowRef(api.renewUploadApi())
  const chosen = shallowRef<{ comment: CommentRecord; isEdit: boolean }>()
  const failure = shallowRef<unknown>()
  const focusRequests = ref(0)

  const editedComment = computed(() => (chosen.value?.isEdit ? chosen.value.comment : undefined))
  const hasContent = computed(() => {
    const { visibleCount, uploading } = uploadApi.value
    return hasCommentText(text.value) || visibleCount + uploading.length > 0
  })
  /** A file that has failed cannot be sent, but must not be lost unasked either. */
  const hasUnsent = computed(() => hasContent.value || uploadApi.value.failed.length > 0)
  const canWrite = computed(() => {
    const { allowComment, disableCommentForm } = api.options
    return allowComment && !disableCommentForm && !api.messenger.deactivateCommentBox && !api.isThreadClosed
  })

  watch(text, (html) => (text.value = cutMarkup(html, toNumber(api.editorApi.charCount))))
  watch(hasContent, (has) => {
    if (!has) draft.remove()
  })

  function begin(next?: typeof chosen.value, ticket?: string | null): void {
    const edited = next?.isEdit ? next.comment : undefined
    chosen.value = next
    text.value = edited?.text ?? ''
    uploadApi.value = api.renewUploadApi(edited, ticket)
    failure.value = undefined
    api.editorApi.infos = []
  }

  function reset(): void {
    begin()
    draft.remove()
  }

  const sentFiles = useSentFiles(api)

  const { run: save, isBusy: sending } = useAction(
    async () => {
      const { comment, isEdit } = chosen.value ?? {}
      api.editorApi.infos = []
      sentFiles.expect(editedComment.value)
      await api.saveComment({
        text: text.value,
        ID: editedComment.value?.ID,
        reply: isEdit ? comment?.isReplyTo : (comment?.isReplyTo ?? comment?.ID),
      })
      reset()
    },
    (reason) => {
      sentFiles.forget()
      failure.value = reason
    },
  )

  async function send(): Promise<void> {
    if (sending.value || !hasContent.value) return
    await (uploadApi.value.isComplete() ? save() : uploadApi.value.notReadyAlert(save))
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

  function toDraft(): CommentDraft {
    const { ticket, uploaded } = uploadApi.value
    const target = chosen.value && { ID: chosen.value.comment.ID, isEdit: chosen.value.isEdit }
    return { text: text.value, ticket, files: uploaded, target }
  }

  function takeUp({ text: kept, ticket, files = [], target }: CommentDraft): void {
    const comment = api.conversations
      .flatMap((conversation) => [conversation.comment, ...conversation.replies])
      .find(({ ID }) => ID === target?.ID)
    begin(target && comment && { comment, isEdit: target.isEdit }, ticket)
    const known = editedComment.value?.attachements.map(({ ID }) => String(ID)) ?? []
    const isKnown = ({ ID }: AttachmentRecord) => known.includes(String(ID))
    uploadApi.value.setUploaded(files.filter(isKnown))
    uploadApi.value.restoreUploaded(files.filter((file) => !isKnown(file)))
    text.value = kept
  }

  void draft.read().then((kept) => {
    if (kept && !hasUnsent.value) takeUp(kept)
  })

  useUnsentComment({
    hasContent: () => hasUnsent.value,
    offersDraft: () => !chosen.value && hasContent.value,
    keep: () => hasContent.value && draft.write(toDraft()),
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

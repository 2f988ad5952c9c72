import { computed, effectScope, proxyRefs, shallowReactive, shallowRef, watch } from 'vue'
import { RefusedError } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import type { LossPreventerOptions } from '@/shell/form/lossPreventer'
import { isUser } from '@/shell/members/memberFacts'
import { textOnOneLine } from '@/ui/markup/inert'
import { titlesOf, useWrittenForm, type WritingPlace } from '../../editor/useWrittenForm'
import { readAnew } from '../../form/sendOnce'
import { useFormSubmit } from '../../form/useFormSubmit'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import type { CommentAnswer } from '../commentWrites'
import { addressOf, commentDraftOf, type CommentTarget, type DraftContext } from './commentDraft'
import { cutMarkup } from './commentText'

function askAboutWords(canWait: boolean) {
  const question = t(
    'You have an unsaved comment. Do you really want to leave this site and discard your comment?',
    'comments',
  )
  const draftHint = t(
    'You can also save a draft and continue later. (The draft will be saved temporarily on this device and cannot be continued on another device)',
    'comments',
  )
  return {
    hintText: canWait ? `${question} ${draftHint}` : question,
    stayText: t('Cancel', 'comments'),
    discardText: t('Discard', 'comments'),
    // It is kept at any time.
    saveDraft: canWait ? () => true : undefined,
    primary: 'draft',
  } as const
}

function useComment(api: CommentApi, place: WritingPlace) {
  const form = useWrittenForm({
    ...place,
    create: () => ({
      fields: shallowReactive<{ text: string; target?: CommentTarget }>({ text: '', target: undefined }),
      uploadApi: shallowRef(api.newUploads()),
    }),
    title: () => t('Unsaved comment', 'comments'),
    address: addressOf(api),
    draft: commentDraftOf(api),
    context: ({ target }): DraftContext => ({ target }),
    resume({ target, isInDoubt }: DraftContext): void {
      const present = api.conversations.flatMap(({ comment, replies }) => [comment, ...replies])
      // The thread may be on show as it was before that comment was written.
      const comment = target?.comment ?? present.find(({ ID }) => ID === target?.ID)
      if (comment) begin({ comment, isEdit: target?.isEdit ?? false })
      if (!isInDoubt) return
      form.open.noteTry({})
      form.leaveDraft()
    },
    question: (): LossPreventerOptions => askAboutWords(!fields.target && form.open.phase === 'editing'),
  })
  const { fields, uploadApi } = form
  const edited = () => (fields.target?.isEdit ? fields.target.comment : undefined)
  function begin(target: CommentTarget): void {
    const { comment, isEdit } = target
    uploadApi.value = api.newUploads(isEdit ? comment : undefined)
    form.startWith({ target, text: isEdit ? comment.text : '' })
  }
  watch(
    () => fields.text,
    (html) => (fields.text = cutMarkup(html, toNumber(api.editorApi.charCount))),
  )

  /** What was sent to a guest may be there in the name of the hotel. */
  const isOwn = ({ createrID }: CommentRecord) =>
    createrID !== false && (isUser(createrID) || createrID === api.messenger.facebookHotelUser)
  const readOwn = async () => (await api.readComments())?.filter(isOwn)

  async function readNewest(said: { text: string }) {
    const comments = await readOwn()
    return comments?.map((comment) => ({
      ID: comment.ID,
      isSame: textOnOneLine(comment.text) === textOnOneLine(said.text),
      title: textOnOneLine(comment.text) || titlesOf(comment.attachements),
      time: comment.createTime,
      saved: comment,
    }))
  }

  const failure = shallowRef<unknown>()
  let newestBefore = 0
  const { submit } = useFormSubmit<CommentAnswer | CommentRecord, CommentRecord>({
    input: form.input,
    uploads: uploadApi,
    async storedFiles(saved) {
      if ('attachements' in saved) return saved.attachements
      const isSent = ({ ID }: CommentRecord) => (edited() ? ID === edited()?.ID : ID > newestBefore)
      const sent = (await readOwn())?.filter(isSent)
      // The member's next one may be there, too.
      return sent?.length ? sent.flatMap(({ attachements }) => attachements) : undefined
    },
    newest: () => (edited() ? undefined : { kind: 'comment', read: readNewest }),
    send(arrived) {
      const { comment, isEdit } = fields.target ?? {}
      newestBefore = api.newestID
      // After a lost answer nobody can say that it was not sent.
      failure.value = undefined
      // Even as a change of itself it might go out to the guest once more.
      if (arrived && api.messenger.facebookBotMode && arrived.title === form.excerpt())
        return Promise.resolve(arrived.saved)
      return api.saveComment({
        text: fields.text,
        ID: edited()?.ID ?? arrived?.ID,
        reply: isEdit ? comment?.isReplyTo : (comment?.isReplyTo ?? comment?.ID),
        ticket: uploadApi.value.ticket,
      })
    },
    excerpt: form.excerpt,
    reasonOf: (reason) => (reason instanceof RefusedError ? reason.reason : undefined),
    onFailure: (reason) => (failure.value = reason),
    onSaved(saved) {
      form.letGo()
      if ('attachements' in saved) readAnew()
    },
  })

  return {
    ...form,
    begin,
    /** What the member has begun must not give way unasked. */
    isBegun: computed(() => form.hasUnsent.value || fields.target !== undefined),
    setText: (html: string | null): void => void (fields.text = html ?? ''),
    failure,
    submit,
  }
}

/** A new comment, a reply or an edit. Each is an open form of its own. */
export function openComment(...of: Parameters<typeof useComment>) {
  const scope = effectScope(true)
  const comment = scope.run(() => useComment(...of))
  if (!comment) throw new Error('The scope has ended')
  return proxyRefs({
    ...comment,
    /** Its place goes. What is on its way goes on. */
    leave: (): void => scope.stop(),
    /** Nobody needs it any more. */
    end(): void {
      comment.letGo()
      scope.stop()
    },
  })
}

export type OpenComment = ReturnType<typeof openComment>

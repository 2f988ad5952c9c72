import { proxyRefs, shallowRef, watch } from 'vue'
import { failureText } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { isUser } from '@/shell/members/memberFacts'
import { textOnOneLine } from '@/ui/markup/inert'
import { hasSaidFiles, type SaidFiles } from '../../attachments/sameFiles'
import { hasText, withoutBlankEnd } from '../../editor/content'
import { titlesOf, useWrittenForm, type WritingPlace } from '../../editor/useWrittenForm'
import type { NewEntry } from '../../sending/newEntry'
import { tellOutdated } from '../../sending/sendOnce'
import { useFormSubmit } from '../../form/useFormSubmit'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import type { CommentAnswer } from '../commentWrites'
import { cutMarkup } from './commentText'

/** The comment that is answered or changed. */
export interface CommentTarget {
  comment: CommentRecord
  isEdit: boolean
}

export interface ArrivedComment {
  words: string
  /** The newest one that the thread had as it was sent. */
  newestBefore: number
}

/** What a comment said when it was sent. */
interface SaidComment {
  text: string
  target?: CommentTarget
  files?: SaidFiles
}

/** Replies are one level deep. */
const parentOf = ({ comment, isEdit }: Partial<CommentTarget> = {}) =>
  comment?.isReplyTo ?? (isEdit ? null : comment?.ID) ?? null

const reasonOf = (failure: unknown): string =>
  (failure instanceof RefusedError && failure.reason) || failureText(failure)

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

/** A new comment, a reply or an edit. Each is an open form of its own. */
export function useCommentForm(
  api: CommentApi,
  place: WritingPlace,
  onArrived: (comment: ArrivedComment) => unknown,
) {
  const form = useWrittenForm<CommentTarget>(place, {
    newUploads: () => api.newUploads(),
    title: () => t('Unsaved comment', 'comments'),
    question: ({ target }, phase) =>
      api.options.isGone?.() ? undefined : askAboutWords(!target && phase === 'editing'),
  })
  const { fields, uploadApi } = form
  const edited = () => (fields.target?.isEdit ? fields.target.comment : undefined)
  // Another edit knows nothing of the photos of this one.
  const isText = () => !uploadApi.value.chosen().length
  form.openForm.describe({
    sets: () => (edited() && isText() ? `comment ${edited()?.ID} on ${api.getAddress()}` : undefined),
  })
  watch(
    () => fields.text,
    (html) => (fields.text = cutMarkup(html, toNumber(api.editorApi.charCount))),
  )
  /** Why it was not sent. */
  const failure = shallowRef('')
  // Whoever has emptied the field begins another one, whatever has become of the first.
  watch(form.hasContent, (hasContent) => hasContent || edited() || form.openForm.noteTry())
  watch(form.hasContent, () => (failure.value = ''))

  /** What was sent to a guest may be there in the name of the hotel. */
  const isOwn = ({ createrID }: CommentRecord) =>
    createrID !== false && (isUser(createrID) || createrID === api.messenger.facebookHotelUser)
  const readOwn = async () => (await api.readComments())?.filter(isOwn)

  const isAsSaid = ({ text, isReplyTo, attachements }: CommentRecord, said: SaidComment) =>
    textOnOneLine(text) === textOnOneLine(said.text) &&
    isReplyTo === parentOf(said.target) &&
    (hasText(text) || hasSaidFiles(said.files, attachements))

  const newComment = (): NewEntry<CommentRecord, SaidComment> => ({
    // The same words are often written on several items.
    kind: `comment on ${api.getAddress()}`,
    newestID: api.newestID,
    read: async () =>
      (await api.readUnknown(isOwn))?.map((comment) => ({
        ID: comment.ID,
        isSame: (said) => isAsSaid(comment, said),
        title: textOnOneLine(comment.text) || titlesOf(comment.attachements),
        date: comment.createTime,
        saved: comment,
      })),
    takesNext: true,
  })

  let newestBefore = 0
  const { submit } = useFormSubmit<CommentAnswer | CommentRecord, CommentRecord>({
    uploads: uploadApi,
    async storedFiles(saved) {
      if ('attachements' in saved) return saved.attachements
      const isSent = ({ ID }: CommentRecord) => (edited() ? ID === edited()?.ID : ID > newestBefore)
      const sent = (await readOwn())?.filter(isSent)
      // The member's next one may be there, too.
      return sent?.length ? sent.flatMap(({ attachements }) => attachements) : undefined
    },
    newest: () => (edited() ? undefined : newComment()),
    send(arrived) {
      newestBefore = api.newestID
      // After a lost answer nobody can say that it was not sent.
      failure.value = ''
      return api.saveComment({
        text: withoutBlankEnd(fields.text),
        ID: edited()?.ID ?? arrived?.ID,
        reply: parentOf(fields.target),
        ticket: uploadApi.value.ticket,
      })
    },
    excerpt: form.excerpt,
    reasonOf,
    onFailure: (reason) => (failure.value = reasonOf(reason)),
    onSaved(saved) {
      if (!edited()) onArrived({ words: form.excerpt(), newestBefore })
      form.end()
      if ('attachements' in saved) tellOutdated()
    },
  })

  return proxyRefs({
    ...form,
    failure,
    submit,

    begin(target: CommentTarget): void {
      const { comment, isEdit } = target
      uploadApi.value = api.newUploads(isEdit ? comment : undefined)
      form.startWith(target, isEdit ? comment.text : '')
    },
  })
}

export type OpenComment = ReturnType<typeof useCommentForm>

/*
 * Gathers what the member may do with a comment and offers it as a menu, which is put together
 * anew at each opening. Replying and editing are handed to the form, reporting and deleting to the
 * comment interface. Translating keeps its result here, next to the text it was made from.
 * Deleting runs through its own steps of asking, sending and finding out, and tidies up the form
 * afterwards.
 */
import { Flag, Languages, Pencil, Reply, Trash2 } from 'lucide'
import { computed, shallowRef } from 'vue'
import { unclear } from '@/core/errors/outcome'
import { useAction } from '@/core/errors/useAction'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import { isUser } from '@/shell/members/memberFacts'
import { openOptions } from '@/shell/screen/openOptions'
import { translate } from '@/shell/translation/translationApi'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { tellOutdated } from '../../sending/sendOnce'
import { ifMissing } from '../../sending/ifGone'
import { useItemAction } from '../../item/useItemAction'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'
import type { CommentFieldState } from '../form/useCommentField'

export interface EntryProps {
  api: CommentApi
  form: CommentFieldState
  comment: CommentRecord
}

/** What the member can do with one comment. */
export function useCommentEntry(props: Readonly<EntryProps>) {
  // These two are read once and stay the same for the life of the entry. The comment is read from
  // `props` each time, since a newer record may take its place.
  const { api, form } = props
  const isOwn = computed(() => isUser(Number(props.comment.createrID)))

  // `of` is the original that was translated. After an edit it differs from the comment's text,
  // and the translation no longer counts.
  const translation = shallowRef<{ of: string; text?: string }>()
  /** Gone once the comment has been edited. */
  const translatedText = computed(() =>
    translation.value?.of === props.comment.text ? translation.value.text : undefined,
  )

  const autoTranslate = useAction(async () => {
    // The same action leads back to the original: a translation on show is dropped without a
    // request.
    if (translatedText.value !== undefined) {
      translation.value = undefined
      return
    }
    // Held from before the request, so that `of` names the text that was sent even if the comment
    // is edited meanwhile. The late translation then simply does not show.
    const { comment } = props
    const [text] = await translate({ item: api.getSubject(), comment, itemType: 'comment' }, [comment.text])
    translation.value = { of: comment.text, text }
  })

  /** With replies to it, a placeholder without an author is left. */
  const findGone = (commentID: number) =>
    ifMissing(
      api.readComments().then((comments) => comments?.filter(({ createrID }) => createrID)),
      commentID,
    )

  const deletion = useItemAction({
    ask: (_: CommentRecord) =>
      askToConfirm({
        headline: t('Confirmation', 'comments'),
        text: t('Delete this comment?', 'comments'),
        cancel: t('Cancel', 'comments'),
        confirm: t('Delete', 'comments'),
        danger: true,
      }),
    send: (comment): Promise<unknown> => api.deleteComment(comment),
    // Without `readPool` there is nothing to look the comment up in, so the outcome stays unclear.
    findOut: ({ ID }) => (api.options.readPool ? findGone(ID) : Promise.resolve(unclear)),
    after({ ID }, isFound) {
      // The thread on show still has it.
      if (isFound) tellOutdated()
      // An edit of the deleted comment has nothing left to change, so the form is emptied. A reply
      // being written, or an edit of another comment, stays.
      const { target } = form.comment.fields
      if (target?.isEdit && target.comment.ID === ID) form.comment.discard()
    },
  })

  function translationLabel(): string {
    // The same condition as in `autoTranslate`, so the label fits what the action will do.
    if (translatedText.value !== undefined) return t('Show original', 'user')
    return listPicker.isAvailable ? t('Translate with Google', 'user') : t('Translate content', 'user')
  }

  function actions(): MenuAction[] {
    const { comment } = props
    const { zubID } = api.getSubject()
    // In a closed thread nobody can delete, not even the author or an admin of the item's zub.
    const mayDelete = !api.closed && (isOwn.value || user.getUserIsAdmin(user.get(), zubID))
    // Conditions that do not hold leave `false` in the list, and only that is filtered out. A
    // condition that could yield undefined or 0 would leave a broken entry in the menu.
    return [
      form.canWrite && { label: t('Reply', 'comments'), icon: Reply, run: () => form.replyComment(comment) },
      isOwn.value && { label: t('Edit', 'comments'), icon: Pencil, run: () => form.editComment(comment) },
      mayDelete && {
        label: t('Delete', 'comments'),
        icon: Trash2,
        danger: true,
        run: () => deletion.run(comment),
      },
      !isOwn.value && {
        label: t('Report content', 'user'),
        icon: Flag,
        run: () => api.reportComment(comment),
      },
      user.hasProduct('automatedTranslation', zubID) && {
        label: translationLabel(),
        icon: Languages,
        run: autoTranslate.run,
      },
    ].filter((action) => action !== false)
  }

  return {
    isOwn,
    translatedText,
    isBusy: computed(() => autoTranslate.isBusy.value || deletion.isBusy),
    autoTranslate: autoTranslate.run,
    openCommentOptionsMenu: () => openOptions(t('Comment options', 'comments'), actions()),
  }
}

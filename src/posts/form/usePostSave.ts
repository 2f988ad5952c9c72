import type { FormUploads } from '@/common/form/formUploads'
import { openSaved } from '@/common/form/openSaved'
import { useFormErrors } from '@/common/form/useFormErrors'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { recipientResult } from '@/common/pickers/recipients/recipientRef'
import type { DraftHost } from '@/common/templates/form/useDraftSaving'
import type { FormTemplates } from '@/common/templates/form/useFormTemplates'
import { defaultTemplateID } from '@/common/templates/kinds'
import { routeParams } from '@/core/navigation/routeParams'
import { toNumber } from '@/lib/wire'
import type { IntentRecord } from '@/shell/intents/quivoraIntent'
import { announceSave } from '@/shell/items/itemEvents'
import type { PostKind } from '../post/postKinds'
import { confirmRecipients } from './confirmRecipients'
import { postFormKinds } from './formKinds'
import type { PostForm } from './model/postForm'
import { saveBodyOf } from './model/saveBody'
import { validatePost, type PostErrors } from './model/validate'
import { savePost, type SavedPost } from './savePost'

/** What every save of the form sends, besides its own flags. */
function bodyOf(kind: PostKind, form: PostForm, templates: FormTemplates) {
  const templateID = templates.templateID.value ?? defaultTemplateID(kind, form.zubID)
  return { ...saveBodyOf(kind, form), templateID: templateID || undefined }
}

/**
 * Saves the form, unchecked, as the hidden item of its draft. `templates` is a getter, because it can be made only
 * after this function, which it takes.
 */
export function postDraftSaver(
  kind: PostKind,
  form: PostForm,
  { isEdit, templates }: { isEdit: boolean; templates: () => FormTemplates },
): DraftHost['submitForTemplate'] {
  return async ({ hiddenItemID, ticket }) => {
    const { template, lastSavedDraft } = templates()
    const isFromItem = isEdit && !(template.value && lastSavedDraft.value)
    const { answer, post } = await savePost(kind, hiddenItemID, {
      ...bodyOf(kind, form, templates()),
      ...{ ticket, type: 'TEMPLATE', isDraft: true },
      ...(isFromItem && { [postFormKinds[kind].createFromField]: true }),
    })
    const { deactivate, deactivateOn, deactivateTime, deactivateActivity } = post
    const validity = Object.entries({ deactivate, deactivateOn, deactivateTime, deactivateActivity })
    return {
      item: { ...answer[kind], ID: post.ID },
      options: kind === 'idea' ? {} : Object.fromEntries(validity.filter(([, value]) => value)),
    }
  }
}

interface SaveOptions {
  /** The post that the address names: for a draft of an edit, its hidden item. */
  editID: number | undefined
  files: FormUploads
  templates: FormTemplates
  intent?: IntentRecord
  /** Resolves once the form holds the origin that it was opened for. A quick save must not lose it. */
  whenLinked: () => Promise<unknown>
  /** Leads the member to what has to be mended. */
  onInvalid: (errors: PostErrors, text: string) => void
}

/** Checks and saves the post, and opens it in the form's place. */
export function usePostSave(
  kind: PostKind,
  form: PostForm,
  { editID, files, templates, intent, whenLinked, onInvalid }: SaveOptions,
) {
  let confirmedReach: string | undefined

  const originalID = toNumber(templates.originalPostID) || editID
  const changedID = templates.draftMergeConflict ? undefined : originalID

  const { errors, isValid, tellFailure } = useFormErrors<keyof PostErrors>({
    input: [() => form, files.uploadApi],
    validate: () =>
      validatePost(kind, form, { isNew: !changedID, hasFiles: files.uploadApi.value.visibleCount > 0 }),
    serverFields: { title: 'title', text: 'content', tags: 'tags' },
    invalidText: () => postFormKinds[kind].texts().invalid,
    onInvalid,
  })

  async function mayReach(): Promise<boolean> {
    const reach = form.recipientList.map((recipient) => recipientResult(recipient).ref).join()
    if (kind !== 'handover' || reach === confirmedReach) return true
    const isConfirmed = await confirmRecipients(form)
    if (isConfirmed) confirmedReach = reach
    return isConfirmed
  }

  async function send(): Promise<SavedPost> {
    await whenLinked()
    const ticket = await files.ticketFor({ isDraft: false })
    return savePost(kind, changedID, { ...bodyOf(kind, form, templates), ticket, silent: form.silent })
  }

  const saving = useFormSubmit({
    isValid: () => isValid() && mayReach(),
    uploads: files.uploadApi,
    templates,
    send,
    onFailure: tellFailure,
    onSaved({ answer, post }) {
      intent?.resolve(answer)
      announceSave(post, { isNew: !changedID })
    },
    leave: ({ post }) =>
      openSaved(
        { itemType: kind, ID: post.ID, sort: routeParams.get('sort') },
        { isNew: !originalID, intent },
      ),
  })

  return { errors, ...saving }
}

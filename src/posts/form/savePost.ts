import type { SaveDraft, SavedItem, SaveExtras } from '@/common/form/useItemSave'
import { defaultTemplateID } from '@/common/templates/kinds'
import { ajax } from '@/core/http/ajax'
import { path } from '@/lib/path'
import { postKinds, type PostKind } from '../post/postKinds'
import { postIn, type PostAnswer } from '../post/postsApi'
import { postFormKinds } from './formKinds'
import type { PostForm } from './model/postForm'
import { saveBodyOf } from './model/saveBody'

/** Changes the post with that ID, or makes a new one. */
async function send(
  kind: PostKind,
  form: PostForm,
  ID: number | undefined,
  { ticket, templateID = defaultTemplateID(kind, form.zubID) || undefined }: SaveExtras,
  flags: object,
) {
  const { base } = postKinds[kind]
  const body = { ...saveBodyOf(kind, form), templateID, ticket, ...flags }
  const answer = await (kind === 'idea'
    ? ajax<PostAnswer>('ideas/save').post({ ...body, ideaID: ID ?? null })
    : ajax<PostAnswer>(ID ? path`${base}/change/${ID}` : `${base}/create`).post(body))
  return { answer, post: postIn(kind, answer) }
}

export async function savePost(
  kind: PostKind,
  form: PostForm,
  ID: number | undefined,
  extras: SaveExtras,
): Promise<SavedItem> {
  const { answer, post } = await send(kind, form, ID, extras, { silent: form.silent })
  return { answer, saved: { record: post, ref: { itemType: kind, ID: post.ID } } }
}

/** Saves the form as the hidden item of its draft. */
export async function savePostDraft(
  kind: PostKind,
  form: PostForm,
  ...[ID, { isOfItem, ...extras }]: Parameters<SaveDraft>
): ReturnType<SaveDraft> {
  const { answer, post } = await send(kind, form, ID, extras, {
    ...{ type: 'TEMPLATE', isDraft: true },
    ...(isOfItem && { [postFormKinds[kind].createFromField]: true }),
  })
  const { deactivate, deactivateOn, deactivateTime, deactivateActivity } = post
  const validity = Object.entries({ deactivate, deactivateOn, deactivateTime, deactivateActivity })
  return {
    item: { ...answer[kind], ID: post.ID },
    options: kind === 'idea' ? {} : Object.fromEntries(validity.filter(([, value]) => value)),
  }
}

/*
 * Sends a post form to the server, for a real save and for a draft, and reads back what was
 * stored. `savePost` and `savePostDraft` both go through `send`, which builds the body and picks
 * the endpoint; they differ in the flags they add and in what they make of the answer.
 * `newestPosts` lists the member's latest posts in the shape of a save, each with a test of
 * whether it matches a given form.
 */
import type { NewEntry } from '@/common/sending/newEntry'
import type { SaveDraft } from '@/common/form/item/saveAsDraft'
import type { SavedItem, SaveExtras } from '@/common/form/item/useItemSave'
import { defaultTemplateID } from '@/common/templates/kinds'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { toFlag } from '@/lib/wire'
import { readBack } from '@/shell/list/paging/readBack'
import { isListedAs, textOnOneLine } from '@/ui/markup/inert'
import { postKindName, postKinds, type PostKind } from '../post/postKinds'
import type { PostRecord } from '../post/postRecord'
import { postIn, postsIn, type PostAnswer, type PostListingAnswer } from '../post/postsApi'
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
  // The flags are spread last and win over a field of the same name.
  const body = { ...saveBodyOf(kind, form), templateID, ticket, ...flags }
  // Ideas have one address for both cases, and a null `ideaID` stands for a new one. The other
  // kinds put the ID into the address, and without one they go to `create`.
  return kind === 'idea'
    ? ajax<PostAnswer>('ideas/save').post({ ...body, ideaID: ID ?? null })
    : ajax<PostAnswer>(ID ? path`${base}/change/${ID}` : `${base}/create`).post(body)
}

/** As the `answer` to a save gives it. */
export const toSaved = (
  kind: PostKind,
  post: PostRecord,
  answer: PostAnswer = { success: true, [kind]: post },
): SavedItem => ({
  answer,
  saved: { record: post, ref: { itemType: post.itemType, ID: post.ID } },
})

export async function savePost(
  kind: PostKind,
  form: PostForm,
  ID: number | undefined,
  extras: SaveExtras,
): Promise<SavedItem> {
  const answer = await send(kind, form, ID, extras, { silent: form.silent })
  // The server may confirm the save without naming the post.
  const isNameless = toFlag(answer.success) && !answer[kind]
  // A nameless confirmation is passed on without `saved`, so a caller has to reckon with a save
  // whose ID it does not know.
  return isNameless ? { answer } : toSaved(kind, postIn(kind, answer), answer)
}

/** The member's newest posts. One that is planned is not among the others until it has come out. */
export function newestPosts(kind: PostKind): NewEntry<SavedItem, PostForm> {
  async function read({ zubID }: PostForm, filter: string, newestID?: number) {
    const query = { filter, sort: 'createTimeDesc', zubID }
    const request = ajax<PostListingAnswer>(`${postKinds[kind].base}.json`)
    // Each page is checked for a refusal before its posts are read, so that a refused request does
    // not pass for an empty list.
    return readBack(
      async (first) => ensureNotRefused(await request.post({ ...query, first })),
      (answer) => postsIn(kind, answer) ?? [],
      ({ ID }) => ID,
      newestID,
    )
  }
  return {
    kind,
    async read(said, newestID) {
      const filters = said.publishTime === 'datetime' ? ['/mine/byMe', '/unpublished'] : ['/mine/byMe']
      // Both lists are read for a planned post, as it may have come out in the meantime. If one
      // read fails, the whole read fails.
      const posts = await Promise.all(filters.map((filter) => read(said, filter, newestID)))
      return posts.flat().map((post) => ({
        ID: post.ID,
        isSame: ({ title, text }) => post.title.trim() === title.trim() && isListedAs(text, post.text),
        title: post.title || postKindName(kind),
        words: textOnOneLine(post.text),
        date: post.createTime,
        // A planned one counts as made when it comes out.
        time: said.publishTime === 'datetime' ? undefined : post.createTime,
        saved: toSaved(kind, post),
      }))
    },
  }
}

/** Saves the form as the hidden item of its draft. */
export async function savePostDraft(
  kind: PostKind,
  form: PostForm,
  ...[ID, { isOfItem, ...extras }]: Parameters<SaveDraft>
): ReturnType<SaveDraft> {
  // The ID is that of the hidden item. The first draft has none and creates the item; later ones
  // must pass it on, or each would make another.
  const answer = await send(kind, form, ID, extras, {
    type: 'TEMPLATE',
    isDraft: true,
    ...(isOfItem && { [postFormKinds[kind].createFromField]: true }),
  })
  const post = postIn(kind, answer)
  const { deactivate, deactivateOn, deactivateTime, deactivateActivity } = post
  const { publishTime, newCreateTime, silent } = form
  // The publication comes from the form, the end from the post as the server gave it back.
  const schedule = {
    publishTime,
    newCreateTime,
    deactivate,
    deactivateOn,
    deactivateTime,
    deactivateActivity,
  }
  const options = { silent, ...(postFormKinds[kind].hasSchedule && schedule) }
  // Falsy values are left out: `{ silent: false, publishTime: 'now', deactivate: '' }` is kept as
  // `{ publishTime: 'now' }`.
  return {
    item: { ...answer[kind], ID: post.ID },
    options: Object.fromEntries(Object.entries(options).filter(([, value]) => value)),
  }
}

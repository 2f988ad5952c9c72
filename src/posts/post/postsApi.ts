import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { ajax, placeOfEntry } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import { postKinds, type PostKind } from './postKinds'
import { toPost, type PostRecord, type WirePost } from './postRecord'

/** What the member may do with one post. A right that the server does not mention is missing. */
export type PostRights = Partial<Record<'comment' | 'state' | 'prepare' | 'edit' | 'delete', boolean>>

type WireRights = Partial<Record<keyof PostRights, WireFlag>>

/** The answer that carries one post, under the name of its kind. */
export interface PostAnswer extends Partial<Record<PostKind, WirePost | null>> {
  success?: boolean
  currentUserRights?: WireRights | never[] | null
  attachements?: WireList<AttachmentRecord>
  updateHistory?: WireList<{ userID?: WireNumber; createTime?: WireNumber }>
  isLocked?: WireFlag
}

/** By the name of the right. */
type RightsAnswer = Partial<Record<'itemRights' | 'globalRights', Partial<Record<string, WireFlag>>>>

export interface PostDetail {
  post: PostRecord
  rights: PostRights
  attachements: AttachmentRecord[]
  /** Who has changed it, and when. */
  updateHistory: { userID: number; createTime: number }[]
  /** Another member is editing it. */
  isLocked: boolean
}

/** What a detail answer holds besides the post itself. Handovers always come whole. */
const MORE = { detail: 'loadDetailData,loadRecipients', form: 'loadDetailData' }

function toRights(wire: PostAnswer['currentUserRights']): PostRights {
  return Object.fromEntries(Object.entries(wire ?? {}).map(([right, value]) => [right, toFlag(value)]))
}

/** The post in an answer. One without it is a failure, whatever its status. */
export function postIn(kind: PostKind, answer: PostAnswer): PostRecord {
  const post = ensureNotRefused(answer)[kind]
  if (!post) throw new Error(`The answer holds no ${kind}`)
  return toPost(kind, post)
}

export function toPostDetail(kind: PostKind, answer: PostAnswer): PostDetail {
  return {
    post: postIn(kind, answer),
    rights: toRights(answer.currentUserRights),
    attachements: toList(answer.attachements),
    updateHistory: toList(answer.updateHistory).map(({ userID, createTime }) => ({
      userID: toNumber(userID),
      createTime: toNumber(createTime),
    })),
    isLocked: toFlag(answer.isLocked),
  }
}

function detailRequest(kind: PostKind, ID: number, more: keyof typeof MORE, background?: true) {
  const place = placeOfEntry(kind, ID)
  const query = [
    kind !== 'handover' && `serializeShowMoreInfo=${MORE[more]}`,
    background && 'background=true',
  ].filter(Boolean)
  const address = path`${postKinds[kind].base}.json/${ID}`
  return ajax<PostAnswer>(query.length ? `${address}?${query.join('&')}` : address, { place })
}

/** A page of a listing or of a search. */
export interface PostListingAnswer extends Partial<
  Record<'news' | 'ideas' | 'handovers', WireList<WirePost>>
> {
  results?: WireList<WirePost>
  next?: WireNumber | null
  showMore?: WireFlag
}

export function postsIn(kind: PostKind, answer: PostListingAnswer): PostRecord[] | undefined {
  const entries = answer[postKinds[kind].listField] ?? answer.results
  return entries ? readEach(entries, (entry) => toPost(kind, entry)) : undefined
}

/** The endpoints of one kind of post. A refusal rejects. */
export function postsApi(kind: PostKind) {
  const { base } = postKinds[kind]
  const toDetail = (answer: PostAnswer) => toPostDetail(kind, answer)
  // These answer to a GET. Their IDs are numbers, so no address can name another endpoint.
  const visit = (action: string, ID: number) =>
    ajax(path`${base}/${action}/${ID}`)
      .get()
      .then(ensureNotRefused)
  const visitAll = (action: string, IDs: readonly number[]) =>
    ajax(path`${base}/${action}/${IDs[0] ?? 0}`)
      .post({ [`${kind}List`]: IDs })
      .then(ensureNotRefused)

  return {
    /** A read in the `background` does not count as the member having seen the post. */
    detail: (ID: number, { background }: { background?: true } = {}): Promise<PostDetail> =>
      detailRequest(kind, ID, 'detail', background).get().then(toDetail),
    /** The stored answer first, then the fresh one. */
    cachedDetail: (ID: number) => detailRequest(kind, ID, 'detail').getc().map(toDetail),
    /** For the form that changes the post. */
    formDetail: (ID: number): Promise<PostDetail> => detailRequest(kind, ID, 'form').get().then(toDetail),
    rights: (ID: number) =>
      ajax<RightsAnswer>(path`${base}.json/${ID}/rights`)
        .get()
        .then(ensureNotRefused),

    toggleLike: (ID: number) =>
      ajax(path`${base}/like?${kind}ID=${ID}`)
        .get()
        .then(ensureNotRefused),
    delete: (ID: number) => visit('delete', ID),
    observe: (ID: number) => visit('observe', ID),
    markUnread: (ID: number) => visit('markUnread', ID),
    archive: (ID: number) => visit('archive', ID),
    unarchive: (ID: number) => visit('unarchive', ID),

    markAllUnread: (IDs: readonly number[]) => visitAll('markUnread', IDs),
    archiveAll: (IDs: readonly number[]) => visitAll('archive', IDs),
    unarchiveAll: (IDs: readonly number[]) => visitAll('unarchive', IDs),
  }
}

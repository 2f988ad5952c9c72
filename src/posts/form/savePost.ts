import { ajax } from '@/core/http/ajax'
import { path } from '@/lib/path'
import { postKinds, type PostKind } from '../post/postKinds'
import { postIn, type PostAnswer } from '../post/postsApi'

/** Changes the post with that ID, or makes a new one. An answer without the saved post is a failure. */
export async function savePost(kind: PostKind, ID: number | undefined, body: object) {
  const { base } = postKinds[kind]
  const request =
    kind === 'idea'
      ? ajax<PostAnswer>('ideas/save').post({ ...body, ideaID: ID ?? null })
      : ajax<PostAnswer>(ID ? path`${base}/change/${ID}` : `${base}/create`).post(body)
  const answer = await request
  return { answer, post: postIn(kind, answer) }
}

export type SavedPost = Awaited<ReturnType<typeof savePost>>

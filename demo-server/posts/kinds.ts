import type { PostKind } from '@/posts/post/postKinds'

/** The words by which the API names each kind. */
export const KINDS = {
  news: { base: 'news', listField: 'news', hasLikes: true, hasArchive: true },
  idea: { base: 'ideas', listField: 'ideas', hasLikes: true, hasArchive: false },
  handover: { base: 'handover', listField: 'handovers', hasLikes: false, hasArchive: true },
} satisfies Record<PostKind, object>

/*
 * Routes of the lists and detail pages of news, ideas and handovers, built by two helpers around
 * one screen each.
 */
import type { PostKind } from '@/posts/post/postKinds'
import { screen } from './screen'

/**
 * `guestChat` is false unless given; only the handover address ending in `/chat` opens the same
 * page with it set.
 */
const detail = (path: string, kind: PostKind, guestChat = false) =>
  screen(path, () => import('@/posts/detail/PostDetailScreen.vue'), {
    waits: ['zubGlobals'],
    props: { kind, guestChat },
  })

const list = (path: string, kind: PostKind) =>
  screen(path, () => import('@/posts/list/PostListScreen.vue'), {
    waits: ['zubGlobals', 'userSettings'],
    keepOnQuery: true,
    props: { kind },
  })

export default [
  list('/news', 'news'),
  list('/ideas', 'idea'),
  list('/handovers', 'handover'),
  detail('/news/detail/:ID', 'news'),
  detail('/ideas/detail/:ID', 'idea'),
  detail('/handover/detail/:ID', 'handover'),
  detail('/handover/detail/:ID/chat', 'handover', true),
]

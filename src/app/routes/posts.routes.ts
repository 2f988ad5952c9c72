import type { PostKind } from '@/posts/post/postKinds'
import { screen } from './screen'

const detail = (path: string, kind: PostKind, guestChat = false) =>
  screen(path, () => import('@/posts/detail/PostDetailScreen.vue'), {
    waits: ['zubGlobals'],
    props: { kind, guestChat },
  })

export default [
  detail('/news/detail/:ID', 'news'),
  detail('/ideas/detail/:ID', 'idea'),
  detail('/handover/detail/:ID', 'handover'),
  detail('/handover/detail/:ID/chat', 'handover', true),
]

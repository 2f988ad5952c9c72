import { screen } from './screen'

export default [
  screen('/news/detail/:ID', () => import('@/posts/detail/PostDetailScreen.vue'), {
    waits: ['zubGlobals'],
    props: { kind: 'news' },
  }),
  screen('/ideas/detail/:ID', () => import('@/posts/detail/PostDetailScreen.vue'), {
    waits: ['zubGlobals'],
    props: { kind: 'idea' },
  }),
  screen('/handover/detail/:ID', () => import('@/posts/detail/PostDetailScreen.vue'), {
    waits: ['zubGlobals'],
    props: { kind: 'handover' },
  }),
]

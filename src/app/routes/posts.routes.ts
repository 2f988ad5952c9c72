import { screen } from './screen'

const momentForm = () => import('@/posts/moments/form/MomentFormScreen.vue')

export default [
  screen('/moments', () => import('@/posts/moments/feed/MomentsScreen.vue'), {
    waits: ['userSettings', 'zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/moments/:momentID', () => import('@/posts/moments/feed/MomentScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
  }),
  screen('/moments/create/:zubID', momentForm, { waits: ['zubGlobals'] }),
  screen('/moments/edit/:id', momentForm, { props: { isEdit: true } }),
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

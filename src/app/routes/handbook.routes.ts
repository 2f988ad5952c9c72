import { screen } from './screen'

export default [
  screen('/handbooks', () => import('@/handbook/list/HandbooksScreen.vue'), {
    waits: ['userSettings', 'zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/handbooks/detail/:id', () => import('@/handbook/detail/ArticleDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
]

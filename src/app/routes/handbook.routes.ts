import { screen } from './screen'

const form = () => import('@/handbook/form/ArticleFormScreen.vue')

export default [
  screen('/handbooks', () => import('@/handbook/list/HandbooksScreen.vue'), {
    waits: ['userSettings', 'zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/handbooks/detail/:id', () => import('@/handbook/detail/ArticleDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
  screen('/handbooks/create/:zubID', form, { waits: ['zubGlobals'] }),
  screen('/handbooks/edit/:articleID', form, { waits: ['zubGlobals'] }),
]

import type { RouteLocationNormalized } from 'vue-router'
import { parseId } from '@/lib/wire'
import { screen } from './screen'

export default [
  {
    ...screen('/handbooks', () => import('@/handbook/list/HandbooksScreen.vue'), {
      waits: ['userSettings', 'zubGlobals'],
      keepOnQuery: true,
    }),
    // Links of the web client name an article in the listing's query.
    beforeEnter: ({ query }: RouteLocationNormalized) => {
      const ID = parseId(query.ID)
      return ID ? `/handbooks/detail/${ID}` : true
    },
  },
  screen('/handbooks/detail/:id', () => import('@/handbook/detail/ArticleDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
]

/*
 * Routes of the handbook list, of an article and of its form. The list has a guard that sends
 * links with an article's number on to that article.
 */
import type { RouteLocationNormalized } from 'vue-router'
import { parseId } from '@/lib/wire'
import { screen } from './screen'

const form = () => import('@/handbook/form/ArticleFormScreen.vue')

export default [
  {
    ...screen('/handbooks', () => import('@/handbook/list/HandbooksScreen.vue'), {
      waits: ['userSettings', 'zubGlobals'],
      keepOnQuery: true,
    }),
    // Links of the web client name an article in the listing's query.
    beforeEnter: ({ query }: RouteLocationNormalized) => {
      // `?ID=12` leads to `/handbooks/detail/12`; without a usable number the list opens. The
      // router runs this guard only on entering the route, not when the query changes on the open
      // list.
      const ID = parseId(query.ID)
      return ID ? `/handbooks/detail/${ID}` : true
    },
  },
  screen('/handbooks/detail/:id', () => import('@/handbook/detail/ArticleDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
  screen('/handbooks/create/:zubID', form, { waits: ['zubGlobals'] }),
  screen('/handbooks/edit/:articleID', form, { waits: ['zubGlobals'] }),
]

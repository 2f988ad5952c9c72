/*
 * Routes of the home screen, the search and the smart tags. A scanned barcode has no screen of its
 * own but is redirected to the search.
 */
import type { RouteRecordRaw } from 'vue-router'
import { SEARCH_PATH } from '@/shell/header/scanRoute'
import { momentsFeed } from './momentsFeed'
import { screen } from './screen'

/**
 * Viewing and editing a tag share one screen; `startsEditing` makes the difference.
 */
const smartTag = () => import('@/home/smartTags/MobileTagsScreen.vue')

export default [
  screen('/home', () => import('@/home/stream/HomeScreen.vue'), {
    keepOnQuery: true,
    props: { momentsFeed },
    bottomNavigation: true,
  }),
  screen(SEARCH_PATH, () => import('@/home/search/SearchScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
  }),
  {
    path: '/barcode/:q',
    // `q` comes after the spread, so the code in the path wins: `/barcode/123?q=9&a=1` searches
    // for 123 and keeps `a=1`.
    redirect: ({ params, query }) => ({ path: SEARCH_PATH, query: { ...query, q: params.q } }),
  },
  screen('/mobileTag/:tagtype/code/:tagcode', smartTag),
  screen('/mobileTag/:tagtype/code/:tagcode/edit', smartTag, { props: { startsEditing: true } }),
  screen('/mobileTagMultiCreate', () => import('@/home/smartTags/bulk/MultiCreateTagsScreen.vue')),
] satisfies RouteRecordRaw[]

/*
 * Routes of the moments feed, of a single moment and of the form. Only the feed has the bottom
 * navigation.
 */
import { screen } from './screen'

/**
 * Shared by creating and editing; only the edit route passes `isEdit`, so its absence means a new
 * moment.
 */
const form = () => import('@/posts/moments/form/MomentFormScreen.vue')

export default [
  screen('/moments', () => import('@/posts/moments/feed/MomentsScreen.vue'), {
    waits: ['userSettings', 'zubGlobals'],
    keepOnQuery: true,
    bottomNavigation: true,
  }),
  screen('/moments/:momentID', () => import('@/posts/moments/feed/MomentScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
  }),
  screen('/moments/create/:zubID', form, { waits: ['zubGlobals'] }),
  screen('/moments/edit/:id', form, { props: { isEdit: true } }),
]

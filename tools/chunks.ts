import type { Plugin, Rolldown } from 'vite'

/**
 * Left alone, the bundler makes a file of every icon and component that two screens share, and a start fetches dozens
 * of them. On a phone each request costs more than its bytes, so what every start needs comes in four pieces, which
 * are compiled side by side. A group also takes whatever its modules import, unless an earlier one has it.
 */
const startGroups: Rolldown.CodeSplittingGroup[] = [
  {
    name: 'vue',
    test: /\/node_modules\/(@vue|vue-router)\/|\/src\/app\/beforeRouter\.ts/,
    tags: ['$initial'],
  },
  { name: 'frame', tags: ['$initial'] },
  { name: 'login', test: /\/src\/login\/password\/LoginScreen\.vue/ },
  {
    name: 'home',
    test: /\/src\/(home\/stream\/HomeScreen\.vue|app\/frame\/parts\.ts)/,
  },
]

/** In the order of their layers. */
const AREAS = ['tasks', 'housekeeping', 'chat', 'posts', 'assets']

/** With the little that a dashboard or an asset takes of an area, so that it does not fetch all that its screens share. */
const COMMON = [
  'common/',
  'calendar/',
  'tasks/item/',
  'tasks/types/tmToolType',
  'posts/post/',
  'posts/list/listKinds',
  'housekeeping/(binding|statistic)/',
  'housekeeping/works/workWire',
  // Their screens share too few styles for a file of their own.
  '(assets|analytics)/.*type=style',
]

/** What the other screens share, so that the first tap on one fetches a dozen files rather than hundreds. */
const sharedGroups: Rolldown.CodeSplittingGroup[] = [
  // Every start reads these behind its first screen.
  {
    name: 'behindStart',
    test: /\/src\/(chat\/unread\/unreadChats\.ts|shell\/(menu\/SideNavContent|list\/sheets\/CreateSheet)\.vue|analytics\/(dashboard\/board\/boardApi|clusters\/areas)\.ts)|\/socket\.io-client\//,
  },
  {
    name: 'parts',
    test: /\/src\/(lib|platform|ui|core|shell)\/|\/node_modules\/lucide\//,
    minShareCount: 2,
  },
  { name: 'common', test: new RegExp(`/src/(${COMMON.join('|')})`), minShareCount: 2 },
  ...AREAS.map((area) => ({ name: area, test: new RegExp(`/src/${area}/`), minShareCount: 2 })),
  { name: 'analytics', test: /\/src\/analytics\/(?!dashboard\/)/, minShareCount: 2 },
  // Only a board lists what the other areas have.
  { name: 'board', test: /\/src\/analytics\/dashboard\// },
]

export const chunkGroups = [...startGroups, ...sharedGroups]

/**
 * A start runs most of the functions in those four pieces. With this hint Chromium compiles them on another thread
 * while the file arrives, rather than one by one on the main thread. Other engines see a comment.
 */
export const compileHintPlugin: Plugin = {
  name: 'compile-hint',
  generateBundle: {
    // The hint counts only ahead of all code, and Vite puts code ahead of a banner.
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue
        const isOfStart = file.isEntry || startGroups.some(({ name }) => name === file.name)
        if (isOfStart) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
      }
    },
  },
}

import { existsSync } from 'node:fs'
import type { Plugin, Rolldown } from 'vite'

/**
 * A pattern for these files and folders below `src/`. Renamed, one would leave its group unseen, and a start could fetch twice as much:
 * so the build fails instead.
 */
function below(...paths: string[]): string {
  const gone = paths.filter((path) => !existsSync(new URL(`../src/${path}`, import.meta.url)))
  if (gone.length) throw new Error(`tools/chunks.ts groups what is not there: ${gone.join(', ')}`)
  return `/src/(${paths.join('|').replaceAll('.', '\\.')})`
}

/**
 * Left alone, the bundler makes a file of every icon and component that two screens share, and a start fetches dozens
 * of them. On a phone each request costs more than its bytes, so what every start needs comes in four pieces, which
 * are compiled side by side. A group also takes whatever its modules import, unless an earlier one has it.
 */
const startGroups: Rolldown.CodeSplittingGroup[] = [
  {
    name: 'vue',
    test: new RegExp(`/node_modules/(@vue|vue-router)/|${below('app/beforeRouter.ts')}`),
    tags: ['$initial'],
  },
  { name: 'frame', tags: ['$initial'] },
  { name: 'login', test: new RegExp(below('login/password/LoginScreen.vue')) },
  { name: 'home', test: new RegExp(below('home/stream/HomeScreen.vue', 'app/frame/parts.ts')) },
]

/** In the order of their layers. */
const AREAS = ['tasks', 'housekeeping', 'chat', 'posts', 'assets']

/** With the little that a dashboard or an asset takes of an area, so that it does not fetch all that its screens share. */
const COMMON = below(
  'common/',
  'calendar/',
  'tasks/item/',
  'tasks/types/tmToolType.ts',
  'posts/post/',
  'posts/list/listKinds.ts',
  'housekeeping/binding/',
  'housekeeping/statistic/',
  'housekeeping/works/workWire.ts',
)

/** Every start reads these behind its first screen. */
const BEHIND_START = below(
  'chat/unread/unreadChats.ts',
  'shell/menu/SideNavContent.vue',
  'shell/list/sheets/CreateSheet.vue',
  'analytics/dashboard/board/boardApi.ts',
  'analytics/clusters/areas.ts',
)

/** What the other screens share, so that the first tap on one fetches a dozen files rather than hundreds. */
const sharedGroups: Rolldown.CodeSplittingGroup[] = [
  {
    name: 'behindStart',
    test: new RegExp(`${BEHIND_START}|/socket\\.io-client/`),
  },
  {
    name: 'parts',
    test: /\/src\/(lib|platform|ui|core|shell)\/|\/node_modules\/lucide\//,
    minShareCount: 2,
  },
  // The screens of assets and analytics share too few styles for a file of their own.
  { name: 'common', test: new RegExp(`${COMMON}|/src/(assets|analytics)/.*type=style`), minShareCount: 2 },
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

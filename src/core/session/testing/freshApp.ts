import { afterAll, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { SeenRequest } from '@/core/http/fakeServer'
// Compiled here, so that it does not count against the first test's time.
import '../user'

export const anna = { ID: '7', name: 'Anna Adler', homezubID: '5' }

export const session = {
  success: true,
  user: anna,
  sessionID: 'si',
  sessionIDHash: 'hash',
  xsrf_token: 'xsrf',
}

const listed = (userID: number, isActivated: string, states = '') => ({
  userID,
  homezubID: 5,
  isActivated,
  states,
})

/** Anna works in zub 5 and has left zub 2. Member 8 comes from outside; 99 is in a group but in no zub. */
const answers: Record<string, unknown> = {
  'user/json-login': { ...session, accessToken: 'token' },
  'user/sessionInfo.json': session,
  'user/logout': { success: true },
  'zub/current.json': { success: true, zub: { ID: '5', name: 'Seeblick', image: 'a.png', lastChange: 17 } },
  'zub.json': {
    success: true,
    zubs: {
      2: { ID: '2', name: 'Altstadt', products: ['ideas'] },
      5: { ID: '5', name: 'Seeblick', products: ['tasks2', 'news'] },
    },
  },
  'group.json': {
    success: true,
    groups: {
      1: { ID: '1', zubID: '5', name: 'Admin', isPublic: '1' },
      2: { ID: '2', zubID: '5', name: 'Admin', isPublic: '0' },
    },
  },
  'zub2user.json': {
    success: true,
    zub2user: {
      2: [listed(7, '0'), listed(8, '1')],
      5: [listed(7, '4'), listed(8, '1', 'noTasks,external')],
    },
  },
  'group2user.json': {
    success: true,
    group2user: { 1: ['8', '7', '99'], 2: ['7'] },
    user2group: { 7: ['1', '2'] },
  },
}

// A login starts loading a catalogue, which must not arrive after the test file's document is gone.
const languageChoices: (() => Promise<void>)[] = []
afterAll(() => Promise.all(languageChoices.map((finish) => finish())))

export function noNetwork(): never {
  throw new TypeError('Failed to fetch')
}

/**
 * For unit tests: a new run of the app on whatever the store holds. `server` replaces answers by path, also
 * later in the test; a function in it is called with the request.
 */
export async function freshApp(server: Record<string, unknown> = {}) {
  vi.resetModules()
  // The phone bridge outlives the reset, and warns of each plugin that registers again.
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const modules = {
    ...(await import('@/core/http/fakeServer')),
    ...(await import('@/core/navigation/router')),
    ...(await import('@/core/zubs/zubGlobals')),
    ...(await import('@/core/zubs/zubs')),
    ...(await import('@/lib/rootBus')),
    ...(await import('../user')),
  }
  warn.mockRestore()
  languageChoices.push(modules.user.updateCurrentLanguage)
  modules.router.addRoute({ path: '/:any(.*)', component: defineComponent(() => () => null) })
  const reload = vi.fn()
  vi.stubGlobal('location', Object.assign(new URL(location.href), { reload }))

  const endpointOf = ({ path }: SeenRequest) => path.replace(/\?.*/, '')
  const seen = modules.fakeServer((request): unknown => {
    const answer = { ...answers, ...server }[endpointOf(request)]
    return typeof answer === 'function' ? Reflect.apply(answer, null, [request]) : answer
  })

  return {
    ...modules,
    reload,
    requestsTo: (endpoint: string) => seen.filter((request) => endpointOf(request) === endpoint),
    logIn: async () => modules.user.initSession((await modules.user.login('anna', 'secret', true)).user),
  }
}

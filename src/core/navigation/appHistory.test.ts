/*
 * Drives the router through a list of addresses and checks where back steps and replacements lead.
 * The stack, the startup address and the unfinished step live at module level, so `startAt` resets
 * the modules to give each test its own. Most tests compare the result of a step with the address
 * shown after it, since a refused step must change neither screen nor stack.
 */
import { expect, test, vi } from 'vitest'

async function startAt(address: string, ...visited: string[]) {
  vi.resetModules()
  // `start` reads the startup address from the router's history, so the address has to be set
  // before the router is imported.
  history.replaceState(null, '', `/#!${address}`)
  const { router } = await import('./router')
  const { appHistory } = await import('./appHistory')
  const { rootBus } = await import('@/lib/rootBus')
  router.addRoute({ path: '/:any(.*)', component: {} })
  appHistory.start((area) => `/${area}`)
  for (const url of [address, ...visited]) await router.push(url)
  return { router, appHistory, rootBus, shown: () => router.currentRoute.value.fullPath }
}

test.each([
  ['/login?username=ana', undefined, '/home'],
  ['/login/?username=ana', undefined, '/home'],
  ['/', 'housekeeping', '/housekeeping'],
  ['/tasks/detail/4?tab=1', 'housekeeping', '/tasks/detail/4?tab=1'],
])('started on %s with the start page %s, login leads to %s', async (address, startingPage, expected) => {
  const { appHistory } = await startAt(address)
  // The member's start page replaces only a home address: "/" has become "/home" and gives way to
  // "/housekeeping", while the task's address stays.
  appHistory.setUserDefinedStartPageWhenNoOtherStartupPageIsSet({ startingPage })
  expect(appHistory.getStartupUrl()).toBe(expected)
})

test('steps back through the screens, skips a forgotten one and a detour, and stops before the login', async () => {
  const { appHistory, router, shown } = await startAt(
    '/',
    '/login/sso',
    '/importantSettings',
    '/home',
    '/tasks',
    '/reconfirmPrivacy',
    '/tasks',
    '/tasks/create',
  )
  // The stack is now /home, /tasks, /tasks/create: each ordinary screen removed the entry screens
  // before it, and the second visit to /tasks found that address already last. Taking out the form
  // puts the detail right after /tasks.
  appHistory.forgetCurrentPage()
  await router.push('/tasks/detail/4')

  expect([await appHistory.goBack(), shown()]).toEqual(['moved', '/tasks'])
  expect([await appHistory.goBack(), shown()]).toEqual(['moved', '/home'])
  expect([await appHistory.goBack(), shown()]).toEqual(['start', '/home'])
})

// With no earlier entry the parent rules decide, one level at a time. An earlier "/" counts as
// none, so /user/forgotPWD leads to /login.
test.each([
  [['/chat/5/media'], ['/chat/5/settings', '/chat/5', '/chat', '/']],
  [['/', '/user/forgotPWD'], ['/login']],
  [
    ['/', '/login/sso', '/login/sso/info'],
    ['/login/sso', '/login'],
  ],
])('from %j a step back leads through %j', async ([start = '', ...opened], expected) => {
  const { appHistory, shown } = await startAt(start, ...opened)
  const visited = []
  while ((await appHistory.goBack()) === 'moved') visited.push(shown())
  expect(visited).toEqual(expected)
})

test.each([
  ['/repair?sort=time', '/repair?sort=time'],
  ['/repair?sort=time', '/repair?sort=time&taskID=9&dayID=0'],
])(
  'an item that has gone gives way to the list before it, and to no other item, also under a dialog that would take a step back: %#',
  async (...visited) => {
    const { appHistory, rootBus, shown } = await startAt('/home', ...visited, '/repair/detail/4/0')
    const { leaveToList } = await import('./leaveToList')
    // Every back step is refused while this listener is on, so leaving for the list has to work
    // without one.
    const removeDialog = rootBus.on('beforeGoBack', (event) => event.preventDefault())
    await leaveToList('/repair')
    // In the second row the list's address loses `taskID` and `dayID`, and the two newest places
    // collapse into the plain list that was already before them.
    expect(shown()).toBe('/repair?sort=time')
    removeDialog()
    expect([await appHistory.goBack(), shown()]).toEqual(['moved', '/home'])
  },
)

test('a step that a listener or the router refuses loses no history', async () => {
  const { appHistory, router, rootBus, shown } = await startAt('/home', '/form')

  rootBus.once('beforeGoBack', (event) => event.preventDefault())
  expect(await appHistory.goBack()).toBe('held')

  // The router reports the refusal as a failure, and the stack is cut only after a success, so
  // /home is still there for the last step.
  const removeGuard = router.beforeEach(() => false)
  expect(await appHistory.goBack()).toBe('held')
  removeGuard()

  expect([await appHistory.goBack(), shown()]).toEqual(['moved', '/home'])
})

test.each([
  [1, '/tasks/4'],
  [2, '/tasks'],
])(
  'a form that is done with gives its place and %i in all to the item, unless a guard refuses',
  async (steps, before) => {
    const { appHistory, router, shown } = await startAt('/home', '/tasks', '/tasks/4', '/tasks/edit/4')
    const removeGuard = router.beforeEach(() => false)
    await appHistory.leaveTo('/tasks/5', steps)
    expect([shown(), appHistory.get(-1)]).toEqual(['/tasks/edit/4', '/tasks/edit/4'])

    removeGuard()
    // The refused call left all four entries. One step now cuts to three and keeps /tasks/4 before
    // the new item; two steps cut to two and leave /tasks there.
    await appHistory.leaveTo('/tasks/5', steps)
    expect([shown(), appHistory.get(-1), appHistory.get(-2)]).toEqual(['/tasks/5', '/tasks/5', before])
  },
)

/*
 * Follows a session through login, resumption at the next start, a new login at work and logout,
 * with scripted server answers. Where a test calls `freshApp` twice, the second app finds in
 * localStorage what the first has left there, which is how a restart is played. Modules that hold
 * state, such as `auth` and `autoLogin`, are imported inside the tests after `freshApp`. Answers
 * that are held back or never come let the tests choose the order of events, and faked timers
 * spare them the real waits.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { anna, freshApp, noNetwork, session } from './testing/freshApp'

beforeEach(() => localStorage.clear())

/**
 * The import is resolved at each call and not when the tests load, so it gives the `auth` module
 * that is current then.
 */
const storedSettings = async () => (await import('./auth')).getSettings()

describe('logging in', () => {
  it('stores the session and sends its headers, the zub from the first zub globals on', async () => {
    const app = await freshApp()
    await app.logIn()
    await app.zubGlobals.refresh()

    const headers = app.requestsTo('zub/current.json').map((request) => request.headers)
    // The login's own request goes out before the zub is known; the one from the refresh carries
    // 5.
    expect(headers.at(0)?.get('X-Zub')).toBe('')
    expect(['X-Zub', 'X-Si', 'X-XSRF-TOKEN'].map((name) => headers.at(-1)?.get(name))).toEqual([
      '5',
      'si',
      'xsrf',
    ])
    expect(await storedSettings()).toMatchObject({
      stay_logged_in: true,
      sessionID: 'si',
      homezubID: 5,
    })
    expect(localStorage.getItem('accessToken')).toBe('"token"')
    // The version is added to the image address in memory only. The stored login zub keeps the
    // plain address.
    expect(app.zubGlobals.zub?.image).toBe('a.png?&v=17')
    expect(localStorage.getItem('loginzub')).toContain('"image":"a.png"')
  })

  // The string '0' is truthy in JavaScript but must count as a refusal, even with a member in the
  // answer. An answer that claims success with a list in place of the member is refused as well.
  it.each([
    [null, 'Unknown error'],
    [{ success: false, error: 'wrongPwd' }, 'wrongPwd'],
    [{ success: '0', error: 'wrongPwd', user: anna }, 'wrongPwd'],
    [{ success: false, error: '' }, 'Unknown error'],
    [{ success: true, user: [] }, 'Unknown error'],
    [noNetwork, 'Connection failed'],
  ])('refuses the answer %j as "%s"', async (answer, reason) => {
    const { user } = await freshApp({ 'user/json-login': answer })
    await expect(user.login('anna', 'secret', true)).rejects.toThrow(reason)
    expect(await storedSettings()).toBeNull()
  })

  it('shows a forced update even when the login is refused', async () => {
    // The app under test is version 95, as its logout request shows, so a demand for 96 makes it
    // outdated.
    const appVersions = { android: 96, ios: 96, forceUpdate: true }
    const { user, router } = await freshApp({
      'user/json-login': { success: false, error: 'old', appVersions },
    })
    await expect(user.login('anna', 'secret', true)).rejects.toThrow('old')
    // The login rejects without waiting for the change of screen, which needs this flush to
    // finish.
    await flushPromises()
    expect(router.currentRoute.value.fullPath).toBe('/newVersion?forceUpdate=true')
  })

  it('does not count if somebody else has logged in before its answer comes', async () => {
    let answer: (body: object) => void = () => undefined
    // Holds the answer back until the test calls `answer`, so that another login can finish in
    // between.
    const app = await freshApp({ 'user/ssoLogin/finish': () => new Promise((resolve) => (answer = resolve)) })
    const signOn = app.user.ssoLogin('ben', 'token', true)
    // Without this wait the other login might overtake the request itself, and not just its
    // answer.
    await vi.waitUntil(() => app.requestsTo('user/ssoLogin/finish').length)
    await app.logIn()
    answer({ ...session, user: { ...anna, ID: 8 }, sessionID: 'late' })
    await expect(signOn).rejects.toThrow('')
    expect(await storedSettings()).toMatchObject({ sessionID: 'si', user: { ID: 7 } })
  })

  it('leaves the name for the next login, and none of a colleague’s after a single sign-on', async () => {
    const app = await freshApp({ 'user/ssoLogin/finish': { ...session, user: { ...anna, ID: 8 } } })
    const name = () => localStorage.getItem('loginname')
    await app.user.login('anna', 'secret', true)
    expect(name()).toBe('"anna"')
    await app.user.ssoLogin('ben', 'token', true)
    expect(name()).toBe('""')
  })

  it.each(['user/json-login', 'zub.json', 'zub/current.json'])(
    'does not wait for ever for %s',
    async (endpoint) => {
      const app = await freshApp({ [endpoint]: () => new Promise(() => undefined) })
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
      onTestFinished(() => void vi.useRealTimers())
      // The expectation is attached before the clock moves, so the rejection is already handled
      // when it comes.
      const done = expect(app.logIn()).rejects.toThrow(/Connection failed|Loading data failed/)
      await vi.waitUntil(() => app.requestsTo(endpoint).length)
      // A minute is the limit that `initSession` sets for the whole base data. When it passes
      // without data, the failure is reported as 'Loading data failed'.
      await vi.advanceTimersByTimeAsync(60_000)
      await done
    },
  )

  it('waits for the first settings, and then builds from fresh answers and with the new PIN', async () => {
    const app = await freshApp({
      'user/json-login': { ...session, info: 'requireNewPin', user: { ...anna, mobilePinNotSet: 1 } },
      'user/sessionInfo.json': { ...session, user: { ...anna, mobilePinNotSet: 0 } },
    })
    const done = app.logIn()
    await vi.waitFor(() => expect(app.router.currentRoute.value.path).toBe('/importantSettings'))
    // The base data must not be read while the step is open, since the settings made there can
    // change the answers.
    expect(app.requestsTo('zub.json')).toEqual([])

    // Stands in for the screen: `completeFollowUp` waits for this event, then lifts the hold and
    // lets the login go on.
    app.rootBus.emit('importantSettingsComplete')
    expect(await done).toEqual({ isCache: false })
    // The login answer still had 1 here. The 0 from the later session info must win.
    expect(app.user.get().mobilePinNotSet).toBe(false)
  })
})

describe('resuming a session', () => {
  /** An earlier run, whose answers are on the phone by now. That about the member's hotel is the last of them. */
  async function logInBefore() {
    await (await freshApp()).logIn()
    await vi.waitUntil(() => localStorage.getItem('7zub/current.json'), { timeout: 10_000 })
  }

  async function restart(server: Record<string, unknown>) {
    await logInBefore()
    const app = await freshApp(server)
    const { autoLogin } = await import('./autoLogin')
    // Two runs at once must share their work; the next test counts a single session check for
    // both.
    const [outcome] = await Promise.all([autoLogin.run(), autoLogin.run()])
    await flushPromises()
    return { ...app, outcome }
  }

  it('starts from the stored answers without a network', async () => {
    const endpoints = ['user/sessionInfo', 'zub/current', 'zub', 'group', 'zub2user', 'group2user']
    // Each of these endpoints fails, so whatever the app shows has come from storage.
    const app = await restart(Object.fromEntries(endpoints.map((name) => [`${name}.json`, noNetwork])))
    expect(app.outcome).toEqual({ loggedIn: true })
    expect([app.user.get().name, app.zubs.size(), app.zubGlobals.zub?.ID]).toEqual(['Anna Adler', 2, 5])
    expect(app.requestsTo('user/sessionInfo.json')).toHaveLength(1)
  })

  it('starts from the stored answers while the session check does not end, and takes its answer later', async () => {
    await logInBefore()
    let answer: (body: object) => void = () => undefined
    const app = await freshApp({
      'user/sessionInfo.json': () => new Promise((resolve) => (answer = resolve)),
    })
    const { autoLogin } = await import('./autoLogin')
    const { ajax } = await import('@/core/http/ajax')
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const start = autoLogin.run()
    // `vi.waitFor` moves the faked clock on with each try, so the limit on the session check can
    // pass while the test waits.
    await vi.waitFor(() => expect(app.zubs.size()).toBe(2), { timeout: 10_000 })
    expect([await start, ajax.getSIHash()]).toEqual([{ loggedIn: true }, 'hash'])

    // The start is long over, but the session is still the same, so the late answer is taken in
    // and renews the hash.
    answer({ ...session, sessionIDHash: 'renewed' })
    await vi.waitFor(() => expect(ajax.getSIHash()).toBe('renewed'))
  })

  it.each(['check', 'logout'])(
    'keeps nothing of the session once the member logs out, if the %s is answered first',
    async (first) => {
      await logInBefore()
      const answers: Record<string, (body: object) => void> = {}
      const held = (name: string) => () => new Promise((resolve) => (answers[name] = resolve))
      const app = await freshApp({ 'user/sessionInfo.json': held('check'), 'user/logout': held('logout') })
      const { autoLogin } = await import('./autoLogin')
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
      onTestFinished(() => void vi.useRealTimers())
      const start = autoLogin.run()
      await vi.waitFor(() => expect(app.zubs.size()).toBe(2), { timeout: 10_000 })
      await start

      const logout = app.user.setLoggedOut()
      // The resolver exists only once the request has arrived. Without this wait the optional call
      // in the loop would skip the logout's answer unnoticed.
      await vi.waitUntil(() => answers.logout)
      for (const name of first === 'check' ? ['check', 'logout'] : ['logout', 'check']) {
        // Both requests get a valid session as their answer, which would bring the member back if
        // it were stored. The settings are therefore checked after each answer, in either order.
        answers[name]?.(session)
        await flushPromises()
        expect(await storedSettings()).toBeNull()
      }
      expect(await logout).toBe(true)
    },
  )

  it.each([{ success: false }, { success: '0', user: '' }])(
    'forgets a session that has ended: %j',
    async (answer) => {
      const app = await restart({ 'user/sessionInfo.json': answer })
      const { autoLogin } = await import('./autoLogin')
      // The second run must report the same end of the session as the first.
      for (const outcome of [app.outcome, await autoLogin.run()])
        expect(outcome).toEqual({ loggedIn: false, reason: 'session ended' })
      expect(await storedSettings()).toBeNull()
    },
  )

  it('opens a starting page that is known only once the zubs are there', async () => {
    await logInBefore()
    const user = { ...anna, startingPage: 'complaints' }
    const { router, zubs } = await freshApp({ 'user/sessionInfo.json': { ...session, user } })
    const { appHistory } = await import('@/core/navigation/appHistory')
    const { autoLogin } = await import('./autoLogin')
    // While there are no zubs the starting page resolves to '/home'. Only when `openStartScreen`
    // asks again, after they have been assembled, does it become the tool's address.
    appHistory.start((area) => (zubs.size() ? `/tmTool/${area}` : '/home'))
    await autoLogin.run()
    await flushPromises()
    expect(router.currentRoute.value.fullPath).toBe('/tmTool/complaints')
  })

  // After the name come: whether the groups are still stored, the zub's `mobilePinExpiration`, the
  // expected outcome of the start and the address it leads to.
  it.each([
    ['the lock comes first', true, '10', { loggedIn: true }, '/home'],
    [
      'a login comes first where nothing is stored to lock',
      false,
      '10',
      { loggedIn: false, reason: '' },
      '/',
    ],
    ['the step opens at once without a lock', true, 'false', undefined, '/importantSettings'],
  ])(
    'when the first settings are due, %s',
    async (_case, isStored, mobilePinExpiration, outcome, address) => {
      const zub = { ID: 5, name: 'Seeblick', mobilePinExpiration }
      const server = { 'zub/current.json': { success: true, zub } }
      await (await freshApp(server)).logIn()
      // The server withholds the groups until the settings are made, so only a stored copy can
      // complete the base data.
      const refusal = () => Response.json({ reason: 'importantSettings required' }, { status: 401 })
      const app = await freshApp({
        ...server,
        'user/sessionInfo.json': { ...session, info: 'acceptionRequired' },
        'group.json': refusal,
      })
      if (!isStored) localStorage.removeItem('7group.json')
      const { autoLogin } = await import('./autoLogin')
      const { dialogs } = await import('@/ui/dialogs/dialogs')
      const { setFollowUpOpener } = await import('./detours/confirmationDetour')
      // The step opens as a real dialog, so the stack shows whether the member was asked above
      // their screen.
      setFollowUpOpener(() => dialogs.open((_props: object) => null, {}).result)
      const start = autoLogin.run()
      // In the last case the start stays pending, because it waits for a step that nobody
      // completes here. Awaiting it would hang the test.
      if (outcome) expect(await start).toEqual(outcome)
      await vi.waitFor(() => expect(app.router.currentRoute.value.path).toBe(address))
      // With a lock the step is a dialog above the screen. Without one it is a screen of its own,
      // and no dialog opens.
      expect(dialogs.stack).toHaveLength(outcome?.loggedIn ? 1 : 0)
    },
  )

  it('does not wait for ever to learn of a lock before a step that is due', async () => {
    await logInBefore()
    const app = await freshApp({
      'user/sessionInfo.json': { ...session, info: 'reconfirmPrivacy' },
      'zub/current.json': () => new Promise(() => undefined),
    })
    const { autoLogin } = await import('./autoLogin')
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const start = autoLogin.run()
    await vi.waitUntil(() => app.requestsTo('zub/current.json').length === 2)
    // The zub's answer, which would tell of a lock, never comes. Once the wait for it has run out,
    // the start goes on from the stored answers and does not lead to the step's screen.
    vi.advanceTimersByTime(5000)
    await vi.waitFor(() => expect(app.zubs.size()).toBe(2))
    expect(await start).toEqual({ loggedIn: true })
    expect(app.router.currentRoute.value.path).not.toBe('/reconfirmPrivacy')
  })

  it('lets a forced update win over the start-up address', async () => {
    // The query repeats the flag as the server wrote it: the number 1 here, where the refused
    // login had `true`.
    const appVersions = { android: 96, ios: 96, forceUpdate: 1 }
    const { router } = await restart({ 'user/sessionInfo.json': { ...session, appVersions } })
    expect(router.currentRoute.value.fullPath).toBe('/newVersion?forceUpdate=1')
  })
})

describe('logging in again at work', () => {
  // For the same member the running app takes over the new session. For somebody else that session
  // is only stored, for the app to find after the reload; until then requests still carry the old
  // 'si'.
  it.each([
    ['the same member goes on', anna, true, 0, 'next'],
    [
      'for somebody else the app starts anew, and sends nothing in their session',
      { ...anna, ID: 8 },
      false,
      1,
      'si',
    ],
  ])('%s', async (_case, user, isSame, reloads, sentSession) => {
    const server: Record<string, unknown> = {}
    const app = await freshApp(server)
    await app.logIn()
    // Set after the first login, so that only the second one gets this answer.
    server['user/json-login'] = { ...session, user, sessionID: 'next' }
    expect(await app.user.loginAgain('name', 'secret')).toBe(isSame)
    expect(app.reload).toHaveBeenCalledTimes(reloads)
    expect((await storedSettings())?.sessionID).toBe('next')
    expect((await import('@/core/http/ajax')).ajax.getSI()).toBe(sentSession)
  })
})

it('asks of a member who has logged in again what the server demands, and then leads to a forced update', async () => {
  const server: Record<string, unknown> = {}
  const app = await freshApp(server)
  const { setFollowUpOpener } = await import('./detours/confirmationDetour')
  // Resolves at once, as if the member had completed the step, which clears the way to the update.
  const ask = vi.fn(() => Promise.resolve())
  setFollowUpOpener(ask)
  await app.logIn()
  await app.router.push('/tasks')
  const appVersions = { android: 96, ios: 96, forceUpdate: true }
  server['user/json-login'] = { ...session, info: 'requireNewPin', appVersions }

  expect(await app.user.loginAgain('anna', 'secret')).toBe(true)
  // `loginAgain` does not wait for the update screen, so the address has to be awaited separately.
  await vi.waitFor(() => expect(app.router.currentRoute.value.fullPath).toBe('/newVersion?forceUpdate=true'))
  expect(ask).toHaveBeenCalledExactlyOnceWith('requireNewPin')
})

describe('logging out', () => {
  it('runs once for parallel calls, and ends the session even without a network', async () => {
    const app = await freshApp({ 'user/logout': noNetwork })
    await app.logIn()
    // The second call joins the first and its missing options change nothing: the one request sent
    // has `newPin=true`. A call after the end finds nobody to log out and gives false.
    expect(await Promise.all([app.user.setLoggedOut({ newPin: true }), app.user.setLoggedOut()])).toEqual([
      true,
      true,
    ])
    expect(await app.user.setLoggedOut()).toBe(false)

    expect(app.requestsTo('user/logout').map(({ path }) => path)).toEqual([
      'user/logout?appOS=android&appVersion=95&newPin=true',
    ])
    expect([await storedSettings(), localStorage.getItem('accessToken'), app.zubs.size()]).toEqual([
      null,
      null,
      0,
    ])
    expect(app.reload).toHaveBeenCalledOnce()
  })

  it('leaves nothing of the session on the device while the server is silent, and does not wait for ever', async () => {
    const app = await freshApp({ 'user/logout': () => new Promise(() => undefined) })
    await app.logIn()
    vi.useFakeTimers()
    const logout = app.user.setLoggedOut()
    // Advancing by zero runs what is already due without using up the time allowed for the
    // server's answer.
    await vi.advanceTimersByTimeAsync(0)
    expect([await storedSettings(), localStorage.getItem('accessToken')]).toEqual([null, null])
    // The request still carries the session's ID although the settings are already gone, so its
    // headers must be fixed before the session is dropped.
    expect(app.requestsTo('user/logout')[0]?.headers.get('X-Si')).toBe('si')

    await vi.advanceTimersByTimeAsync(60_000)
    vi.useRealTimers()
    expect(await logout).toBe(true)
    expect(app.reload).toHaveBeenCalledOnce()
  })

  // The value of `returnto` is replaced by the app's own address while the other parameters stay.
  // An address with a scheme that would run script is not opened at all.
  it.each([
    ['https://idp.example/out?returnto=x&a=1', ['https://idp.example/out?returnto=quivora://oauth&a=1']],
    ['javascript:alert(1)', []],
  ])(
    'follows the redirect %s only to the web, and leaves nothing on the page',
    async (logoutRedirect, opened) => {
      // Records the addresses and keeps a real window from opening.
      const open = vi.spyOn(window, 'open').mockReturnValue(null)
      const app = await freshApp({ 'user/logout': { success: true, logoutRedirect } })
      await app.logIn()
      await app.user.setLoggedOut()
      expect(open.mock.calls.map(([address]) => address)).toEqual(opened)
      expect(app.reload).toHaveBeenCalledOnce()
      // `reload` is only recorded here, so the page lives on and the test can see what covers it:
      // a dialog of rank 'end'.
      expect((await import('@/ui/dialogs/dialogs')).dialogs.top?.rank).toBe('end')
    },
  )
})

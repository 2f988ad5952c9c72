import { shallowReactive } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  type LocationQueryRaw,
  type RouteLocationRaw,
  type RouteParamsRaw,
} from 'vue-router'
import { Cancellable } from '@/lib/eventBus'
import { rootBus } from '@/lib/rootBus'
import { router } from './router'

/** "moved": another screen shows. "held": a guard or something on top took the step. "start": nowhere to go. */
export type BackResult = 'moved' | 'held' | 'start'

/** The screens on the way in. The app never starts on one, and a back step from inside never leads to one. */
const ENTRY_PATHS = [
  '/',
  '',
  '/user/passwordReset',
  '/user/forgotPWD',
  '/importantSettings',
  '/newVersion',
  '/reconfirmPrivacy',
  '/login',
  '/login/sso',
  '/login/sso/info',
]
const HOME_ADDRESSES = ['/', '/login', '/login/sso', '', 'home', '/home']

/** Where a chat page that was opened directly leads back to, and a screen beside the login form. */
const PARENT_PAGES: [pattern: RegExp, parent: string][] = [
  [/^\/chat\/(?<id>\d+)\/media$/u, '/chat/$<id>/settings'],
  [/^\/chat\/(?<id>\d+)\/.*$/u, '/chat/$<id>'],
  [/^\/chat\/\d+$/u, '/chat'],
  [/^\/chat\/?$/u, '/'],
  [/^\/(login\/sso|user\/forgotPWD)(\?.*)?$/u, '/login'],
]

const isEntry = (address: string) => ENTRY_PATHS.includes(address.replace(/\?.*/, ''))

const historyArray = shallowReactive<string[]>([])
/** Where a screen leads that is done with, until it has been left. */
let unfinished: { address: string; steps: number } | undefined
let startupUrl = '/home'
let getAreaURL: (area: string) => string | undefined = () => undefined

/** The app's own stack of visited addresses. Unlike the page's history, a screen can take itself out of it. */
export const appHistory = {
  /** Call before the first navigation, so that the address is noted before anything redirects. */
  start(areaUrls: typeof getAreaURL): void {
    getAreaURL = areaUrls
    const address = router.options.history.location
    startupUrl = isEntry(address) ? '/home' : address

    router.afterEach((to, _from, failure) => {
      if (!failure) unfinished = undefined
      if (failure || to.fullPath === appHistory.get(-1)) return
      // The update screen ends a login too, and stepping back must not get round it.
      if (!isEntry(to.fullPath) || to.path === '/newVersion')
        historyArray.splice(0, Infinity, ...historyArray.filter((url) => !isEntry(url)))
      appHistory.insert(to.fullPath)
    })
  },

  /** The address to open once the member is logged in. */
  getStartupUrl: (): string => startupUrl,

  setStartupUrl(url: string): void {
    startupUrl = url
  },

  setStartupUrlIfHome(url: string): void {
    if (HOME_ADDRESSES.includes(startupUrl)) startupUrl = url
  },

  setUserDefinedStartPageWhenNoOtherStartupPageIsSet(member?: { startingPage?: string | null }): void {
    const page = member?.startingPage
    const url = page && page !== 'home' && getAreaURL(page)
    if (url) appHistory.setStartupUrlIfHome(url)
  },

  /** Negative indexes count from the newest entry. Reactive. */
  get: (index: number): string | null => historyArray.at(index) ?? null,

  insert(url: string, index = -1): void {
    const position = index < 0 ? historyArray.length + index + 1 : index
    const neighbours = [historyArray[position - 1], historyArray[position]]
    if (url && !neighbours.includes(url)) historyArray.splice(position, 0, url)
  },

  /** For a screen that replaces itself, so that a later back step skips it. */
  forgetCurrentPage(): void {
    historyArray.pop()
  },

  /**
   * Leaves a screen that is done with, such as a saved form: `address` takes its place, so that Back skips it. With
   * more `steps` also the places of the screens before it, as when an edit began on the item's detail.
   */
  async leaveTo(address: RouteLocationRaw, steps = 1): Promise<void> {
    const position = historyArray.length - steps
    unfinished = { address: router.resolve(address).fullPath, steps }
    if (!isRefused(await router.replace(address))) endAt(position)
  },

  /** Opens an address whose screen could not be opened before, in the place that it was to have. */
  async openAgain(address: string): Promise<void> {
    if (unfinished?.address === address) await appHistory.leaveTo(address, unfinished.steps)
    else await router.push(address)
  },

  /** After a screen has rewritten its address: takes the former one out, so that a back step leaves the screen. */
  forgetReplaced(replaced: string): void {
    if (appHistory.get(-2) !== replaced) return
    const [, current = ''] = historyArray.splice(-2)
    appHistory.insert(current)
  },

  /** The address as it is by now. The router's `currentRoute` is the one that the screen on show was opened with. */
  present: () => router.resolve(router.options.history.location),

  /** Writes into the present address what whoever comes back to it has to find there. The screen on show stays. */
  noteForReturn(query: LocationQueryRaw, params?: RouteParamsRaw): void {
    const present = appHistory.present()
    const { path } = params ? router.resolve({ params: { ...present.params, ...params } }) : present
    const address = router.resolve({ path, query: { ...present.query, ...query } }).fullPath
    router.options.history.replace(address)
    historyArray.splice(-1, 1, address)
  },

  /** A screen that a link or a reload opened has nothing before it. This lets a back step from it lead home. */
  ensureWayBack(): void {
    const hasParent = parentOf(router.options.history.location) !== undefined
    if (historyArray.length === 1 && !hasParent) appHistory.insert('/home', 0)
  },

  /** For a way out that the screen itself offers: one that a link or a reload opened leads home. */
  leave(): Promise<BackResult> {
    appHistory.ensureWayBack()
    return appHistory.goBack()
  },

  async goBack(): Promise<BackResult> {
    const curUrl = appHistory.get(-1)
    const prevUrl = appHistory.get(-2)
    const event = new Cancellable()
    rootBus.emit('beforeGoBack', event, { curUrl, prevUrl })
    if (event.defaultPrevented) return 'held'

    const hasPrevious = prevUrl !== null && prevUrl !== '/' && curUrl !== '/'
    const target = hasPrevious ? prevUrl : parentOf(router.options.history.location)
    if (target === undefined) return 'start'

    // The entry goes only once the step has happened: a form's leave guard may still refuse it.
    const position = historyArray.length - 1
    if (isRefused(await router.replace(target))) return 'held'
    endAt(hasPrevious ? position - 1 : position)
    return 'moved'
  },
}

const isRefused = (failure: unknown) =>
  failure !== undefined && !isNavigationFailure(failure, NavigationFailureType.duplicated)

/** Makes the current address the last entry, at this place. */
function endAt(position: number): void {
  historyArray.splice(Math.max(position, 0))
  appHistory.insert(router.currentRoute.value.fullPath)
}

function parentOf(address: string): string | undefined {
  const rule = PARENT_PAGES.find(([pattern]) => pattern.test(address))
  return rule && address.replace(...rule)
}

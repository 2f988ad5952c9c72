/*
 * Builds the side menu as up to three sections of links. A few private functions each return one
 * group's candidates in display order, with false standing in where a product or right is lacking.
 * menuSections joins the groups, drops the false candidates and those without a route, and then
 * drops sections left empty. Nothing is kept between calls: products, rights and counts are read
 * anew each time, so a reactive caller follows their changes.
 */
import { Bell, Bookmark, FilePen, LayoutDashboard, LifeBuoy, type IconNode } from 'lucide'
import { isModuleLocked, isToolLocked } from '@/core/members/role/restrictions'
import type { ModuleKey } from '@/core/session/memberZubs'
import { user } from '@/core/session/user'
import { zubTitle } from '@/core/zubs/wording'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import { iconOfGlyph } from '@/ui/icons/glyphs'
import { getIconChar } from '../items/iconChar'
import { routeExists } from '../screen/routeExists'
import { memorized } from '../watchList/memorized'
import { draftCount } from './draftCount'
import { mayChat, mayReadMoments } from './menuRights'
import { unreadChats } from './unreadChats'

interface MenuEntry {
  /** The screen's address without its leading "/". */
  url: string
  /**
   * Already translated, so a change of language needs new entries.
   */
  title: string
  icon: IconNode
  testId: string
  count?: number
}

export interface MenuSection {
  title?: string
  entries: MenuEntry[]
}

/** `icon` is an item type, or an icon for which there is none. */
function entry(url: string, title: string, icon: string | IconNode, name: string, count?: number): MenuEntry {
  // A name takes two lookups, first to its icon character and then to the drawing. An IconNode is
  // an array, so the check for a string tells the two apart.
  const drawn = typeof icon === 'string' ? iconOfGlyph(getIconChar(icon)) : icon
  return { url, title, icon: drawn, testId: `sideNavigation_${name}`, count }
}

function startEntries() {
  // Without a current zub, ID 0 is looked up; where nothing is found, the empty list just leaves
  // the dashboard out.
  const products = zubs.get()[zubGlobals.zub?.ID ?? 0]?.products ?? []
  // Either product alone is not enough.
  const activateDashboard = products.includes('dashboard') && products.includes('dashboardMobile')
  return [
    entry('home', t('Home', 'mobileApp'), 'home', 'home'),
    activateDashboard && entry('dashboard', t('Dashboard', 'home'), LayoutDashboard, 'dashboard'),
    entry('notifications', t('Notifications', 'header'), Bell, 'notifications'),
    mayChat() && entry('chat', t('Chat', 'home'), 'chat', 'chat', unreadChats.value?.size),
    mayReadMoments() && entry('moments', t('Moments', 'home'), 'moments', 'moments'),
  ]
}

/**
 * Pairs each entry with the module that unlocks it. The key, the address and the test name may all
 * differ: "guestRequest" leads to "guest" and is tested as "guestRequests".
 */
function moduleEntries() {
  const all: [ModuleKey, MenuEntry][] = [
    ['handovers', entry('handovers', zubTitle('handovers'), 'handover', 'handover')],
    ['news', entry('news', t('News', 'news'), 'news', 'news')],
    ['ideas', entry('ideas', t('Ideas', 'ideas'), 'idea', 'ideas')],
    ['handbook', entry('handbooks', zubTitle('handbook'), 'article', 'handbooks')],
    ['tasks2', entry('tasks', t('Tasks', 'tasks'), 'tasks', 'tasks')],
    ['calendar2', entry('calendar', t('Calendar', 'calendar'), 'calendar', 'calendar')],
    ['repairTool', entry('repair', t('Repairs', 'repairs'), 'repairTool', 'repairs')],
    ['ppm', entry('ppm', t('Preventive maintenance', 'repairs'), 'ppm', 'ppm')],
    ['assets', entry('assets', t('Assets', 'assets'), 'assets', 'assets')],
    ['guestRequest', entry('guest', t('Guest requests', 'guestRequests'), 'guestRequest', 'guestRequests')],
    ['housekeeping', entry('housekeeping', zubTitle('housekeeping'), 'housekeeping', 'housekeeping')],
  ]
  const modules = user.getModules().filter((module) => !isModuleLocked(module))
  // Going through the fixed list, not through the member's modules, keeps the menu's order the
  // same whatever order those come in.
  return all.map(([module, moduleEntry]) => modules.includes(module) && moduleEntry)
}

/**
 * A tool without an icon of its own is drawn by its key. Its untranslated name ends the test ID,
 * which therefore stays the same in every language.
 */
function toolEntries() {
  return Object.values(zubs.getTmTools())
    .filter(({ productName }) => user.hasProduct(productName) && !isToolLocked(productName))
    .map(({ key, name, icon }) => entry(path`tmTool/${key}`, tKey(name, 'tasks'), icon ?? key, name))
}

function personalEntries() {
  return [
    entry('memorized', t('Memorized', 'header'), 'memorized', 'memorized', memorized.size()),
    entry(
      'memorized?listType=favList',
      t('Bookmarks', 'header'),
      Bookmark,
      'favored',
      memorized.size('favList'),
    ),
    entry('drafts', t('Drafts', 'header'), FilePen, 'drafts', draftCount.value),
  ]
}

/**
 * The member list depends on the home zub's product, not on that of the zub currently shown.
 */
function otherEntries() {
  return [
    entry('settings', t('Settings', 'mobileApp'), 'settings', 'settings'),
    user.hasProduct('memberlist', user.get().homezubID) &&
      entry('user', zubTitle('members'), 'projectUser', 'employees'),
    entry('feedback', t('Support', 'feedback'), LifeBuoy, 'support'),
  ]
}

/** Where the member can go. The modules go by product alone, so that none is missing while the rights are. Reactive. */
export function menuSections(): MenuSection[] {
  // An empty array adds nothing in flatMap, so one pass removes both refused entries and those
  // without a screen. The address is checked with its query, as in "/memorized?listType=favList".
  const offered = (entries: (MenuEntry | false)[]) =>
    entries.flatMap((candidate) => (candidate && routeExists(`/${candidate.url}`) ? candidate : []))
  // Empty sections can be told only after the route check, so that no title stands above nothing.
  return [
    { entries: offered(startEntries()) },
    { title: t('Tools', 'mobileApp'), entries: offered([...moduleEntries(), ...toolEntries()]) },
    { title: t('More', 'mobileApp'), entries: offered([...personalEntries(), ...otherEntries()]) },
  ].filter(({ entries }) => entries.length > 0)
}

/*
 * Holds the table of the app's screens and the means to walk it: who logs in, where to go and
 * which text proves that the screen is there. Addresses that depend on seeded data are functions
 * of the demo, so the table can be built before there is a server; addressIn calls them once there
 * is one. A walk logs in with logInFor, then calls openScreen for screen after screen of the same
 * login. byLogin cuts the table into groups that suit this order.
 */
import type { Locator, Page } from '@playwright/test'
import { articlesOf, currentOf } from '../../demo-server/handbook/store'
import { USER } from '../../demo-server/hotel/ids'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import type { Demo } from '../../demo-server/state'
import { momentsOf } from '../../demo-server/moments/store'
import { postsOf } from '../../demo-server/posts/store'
import { tasksOf } from '../../demo-server/tasks/store'
import { chatNamed } from './chat'
import { expect, logIn, submitLogin } from './test'

/**
 * The name does more than label a row: keptScreens picks its screens by it, and openScreen puts it
 * into the failure message.
 */
export interface Screen {
  name: string
  /** Who opens it. A screen without a login is for visitors. */
  login?: string
  /** Without "#!". */
  address: string | ((demo: Demo) => string)
  /** A text that is on the screen only once it has loaded. */
  shows: string | RegExp
  /** The request without which it has nothing to show, matched against the path. */
  firstRead?: RegExp
}

/**
 * The return type never lets a call stand behind `??`, where it takes undefined out of the type of
 * what was looked up. A title that is no longer seeded so stops the test by name, instead of
 * leading to an address with "undefined" in it.
 */
function missing(what: string): never {
  throw new Error(`The demo has no ${what}`)
}

/** The address of the seeded item of that title, between `before` and `after`. */
export const item =
  (before: string, title: string, after = '') =>
  (demo: Demo) => {
    // Tasks, walks, repair orders, guest requests, complaints and appointments are all looked up
    // in this one list, by their exact title. If two share a title, the first one counts.
    const { taskID, dayID } = tasksOf(demo).find((task) => task.title === title) ?? missing(title)
    // With taskID 12 and dayID 34, `/repair/edit` and an `after` of `/REPAIR` give
    // `/repair/edit/12/34/REPAIR`. The part after the IDs brings its own slash or question mark.
    return `${before}/${taskID}/${dayID}${after}`
  }

/** The address of the seeded news post, idea or handover of that title. */
export const post =
  (before: string, title: string, after = '') =>
  (demo: Demo) =>
    `${before}/${(postsOf(demo).find((one) => one.title === title) ?? missing(title)).ID}${after}`

/** The address of the seeded article of that title. */
export const article =
  (title: string, before = '/handbooks/detail') =>
  (demo: Demo) =>
    `${before}/${(articlesOf(demo).find((one) => currentOf(one).title === title) ?? missing(title)).ID}`

/**
 * Finds the newest work of a unit that does not lie in the future. That is an earlier day's work
 * if today has none. The unit name need only contain the given text, so "204" also finds a "Room
 * 204".
 */
function todaysWork(demo: Demo, variant: string, unitName: string) {
  // Days count in seconds and Date.now() in milliseconds, hence the division. If now is 2500,
  // works of the days 1000, 2000 and 3000 leave the first two, and the one of 2000 is taken.
  const works = housekeepingOf(demo).works.filter(
    ({ routine, unit, day }) =>
      day <= Date.now() / 1000 && routine.variant === variant && unit.name.includes(unitName),
  )
  // The sort changes only the array that the filter has made, not the order of the demo's own
  // works. With nothing left after the filter, the first entry is undefined and the lookup throws
  // with the unit's name.
  return works.sort((a, b) => b.day - a.day)[0] ?? missing(unitName)
}

/**
 * The variant serves twice, as the filter for the routine and as the first part of the address:
 * `ppm` looks among the maintenance works and leads to `/ppm/detail/` with the ID of the work.
 */
export const work = (variant: string, unitName: string) => (demo: Demo) =>
  `/${variant}/detail/${todaysWork(demo, variant, unitName).ID}`

/** The address of a page about the seeded group of that name. */
export const chatPage =
  (name: string, page = '') =>
  (demo: Demo) =>
    `/chat/${chatNamed(demo, name).ID}${page}`

/**
 * Takes the demo directly, so the table names this function itself where other rows call a helper
 * that returns one.
 */
function reactionsPage(demo: Demo): string {
  const { ID, messages } = chatNamed(demo, 'Summer party')
  // Takes the first message with at least two reactions; one with a single reaction is passed
  // over. If the seeded chat loses its last such message, this throws.
  const liked = messages.find(({ reactions }) => reactions.size > 1) ?? missing('message with reactions')
  return `/chat/${ID}/message/${liked.ID}/reactions`
}

/**
 * The address is made of the unit and the day, not of the work's ID. The work is looked up only to
 * learn these two, in the same way as for the cleaning itself, so both rows for "204" mean the
 * same unit and day.
 */
export const minibar = (unitName: string) => (demo: Demo) => {
  const { unit, day } = todaysWork(demo, 'housekeeping', unitName)
  return `/housekeeping/minibar/${unit.ID}/${day}`
}

/** The address of the seeded moment that begins so. */
export const moment = (before: string, start: string) => (demo: Demo) => {
  // The text is stored as HTML, so the beginning is compared together with its opening paragraph
  // tag. A moment that starts with another tag, or with bold text inside the paragraph, would not
  // be found.
  const found = momentsOf(demo).list.find(({ text }) => text.startsWith(`<p>${start}`))
  return `${before}/${(found ?? missing(start)).ID}`
}

/**
 * Shared by the rows for tasks, walks, repair orders, guest requests and complaints, whose
 * addresses differ while their details come from the same request. Appointments have a pattern of
 * their own.
 */
const TASK_READ = /tasks2\/detail/
/**
 * The digits tell the read of one post from that of the list: `news.json/12` matches and
 * `news.json` does not. The rows of the lists use a pattern without the number.
 */
const POST_READ = /(news|ideas|handover)\.json\/\d+/
const EVENT_READ = /calendar2\/detail/
/**
 * The end anchor leaves out longer paths below the same article, so that only the read of the
 * article itself matches.
 */
const ARTICLE_READ = /article\.json\/\d+$/
const TAG_READ = /mobileTags\//
const ASSET_READ = /assetManagement\/detail/
/**
 * Without the end anchor this would also match `v2/chat/7/messages` and `v2/chat/7/participants`,
 * which are the first reads of other rows.
 */
const CHAT_READ = /v2\/chat\/\d+$/

/**
 * The order of the entries is what `of` unpacks, so a change here has to be made there too. The
 * fourth is left out where no request is named as the one that the screen depends on.
 */
type Row = [name: string, address: Screen['address'], shows: Screen['shows'], firstRead?: RegExp]

/**
 * Gives all rows of a block the same login, so that a row cannot forget it. Undefined stands for
 * visitors and is kept as such, which byLogin and logInFor rely on.
 */
const of = (login: string | undefined, rows: Row[]): Screen[] =>
  rows.map(([name, address, shows, firstRead]) => ({ name, login, address, shows, firstRead }))

/** Every screen of the app. The sweeps for design, failed reads and hostile content all walk this table. */
export const screens: Screen[] = [
  ...of(undefined, [
    ['login', '/login', 'Login with SSO'],
    ['single sign-on', '/login/sso', 'SSO credentials'],
    ['single sign-on help', '/login/sso/info', 'is a service for user identification'],
    ['forgotten password', '/user/forgotPWD', 'Request new password'],
  ]),
  ...of('manager', [
    ['home', '/home', 'took a guest request', /activities\.json/],
    ['dashboard', '/dashboard', 'Not accepted', /dashboard\/getDashboard/],
    ['analytics', '/analytics?type=repair', 'Average resolution time', /analytics\/areas/],
    [
      'housekeeping analytics',
      '/analytics?type=housekeeping',
      'Share of inspected rooms',
      /analytics\/areas/,
    ],
    ['task analytics', '/analytics?type=tasks&compareMode=1', 'Checklist completion', /analytics\/areas/],
    ['member analytics', '/analytics?type=member', 'Logged in for last 30 days', /analytics\/areas/],
    ['reports of a period', '/analytics?type=reports', 'Repairs by month', /report\/reportQueueList/],
    ['repair statistics', '/statistics/repair', 'Not accepted'],
    ['reports', '/reports', 'Repairs of the week', /report\/reportSchedulerList/],
    ['report', '/reports/detail/1', 'owners@hotel.example', /report\/reportSchedulerDetail/],
    ['search', '/search?q=lift', 'Guest lift stops below the floor', /sphinxSearch/],
    ['smart tag', '/mobileTag/vessup/code/lifts', 'Guest lift stops below the floor', TAG_READ],
    ['edit smart tag', '/mobileTag/vessup/code/lifts/edit', 'Reset smartTag', TAG_READ],
    ['new smart tags', '/mobileTagMultiCreate', 'This device cannot write NFC tags.'],
    ['notifications', '/notifications', 'is waiting for approval', /notifications\/all/],
    ['watch list', '/memorized', 'Ask about this at the morning meeting.', /watchList\/get/],
    ['drafts', '/drafts', 'Plan the staff summer party', /templates\/drafts/],
    ['feedback', '/feedback', 'Suggest improvement'],
    ['members', '/user', 'Samuel Adeyemi', /userslisting/],
    ['member', `/user/detail/${USER.reception}`, 'jonas.weller@hotel.example', /user\/2\.json/],
    ['settings', '/settings', 'Blocked users'],
    ['new member', '/settings/profileSettings', 'Gender identity'],
    [
      'profile settings',
      `/settings/profileSettings?userID=${USER.manager}`,
      'Gender identity',
      /user\/settings\.json/,
    ],
    ['push settings', '/settings/pushNotifications', 'Counter on the app icon', /getPushSettings/],
    ['e-mail settings', '/settings/emailSettings', 'Plain text only', /getEmailSettings/],
    ['tasks', '/tasks', 'Order new key cards', /tasks2\/v3Listing/],
    ['repair orders', '/repair', 'Service lift door closes too fast', /v3RepairsListing/],
    ['guest requests', '/guest', 'Birthday cake with dinner', /guestRequest\/v3Listing/],
    ['complaints', '/tmTool/complaints', 'Waited 40 minutes for breakfast', /tmTool1\.json/],
    [
      'task',
      item('/tasks/detail', 'Prepare the suite for Mrs Lindqvist'),
      'White tulips, no lilies',
      TASK_READ,
    ],
    ['walk', item('/tasks/detail', 'Fire safety walk'), 'Fire alarm panel', TASK_READ],
    [
      'repair order',
      item('/repair/detail', 'Water stain on the ceiling is spreading'),
      'Suite 403 lies on top.',
      TASK_READ,
    ],
    [
      'guest request',
      item('/guest/detail', 'Baby cot before arrival'),
      'has to fulfil the guest request',
      TASK_READ,
    ],
    [
      'complaint',
      item('/tmTool/complaints/detail', 'Noise from the bar after midnight'),
      'Second night in a row.',
      TASK_READ,
    ],
    ['new task', '/tasks/create/1', 'Select template'],
    ['calendar', '/calendar', 'Fire safety training', /calendar2\.json/],
    ['day in the calendar', '/calendar?view=day', 'Fire safety training', /calendar2\.json/],
    ['appointment', item('/calendar/detail', 'Fire safety training'), 'With the fire brigade', EVENT_READ],
    ['new appointment', '/calendar/createApp/1', 'Select template'],
    ['edit appointment', item('/calendar/edit', 'Fire safety training'), 'With the fire brigade', EVENT_READ],
    ['new walk', '/walk/create/1?type=WALK', 'Checkpoint'],
    ['new repair order', '/repair/create/1/REPAIR', 'Add checklist'],
    ['new guest request', '/guest/create/1/GUEST', 'Front Office'],
    ['new complaint', '/tmTool/complaints/create/1', 'Guest name'],
    [
      'edit task',
      item('/tasks/edit', 'Prepare the suite for Mrs Lindqvist'),
      'White tulips, no lilies',
      TASK_READ,
    ],
    ['edit walk', item('/walk/edit', 'Fire safety walk'), 'Fire alarm panel', TASK_READ],
    [
      'set up walk',
      item('/walk/setup', 'Room inspection', '?type=WALK&mode=setup'),
      'Tag setup completed',
      TASK_READ,
    ],
    [
      'edit repair order',
      item('/repair/edit', 'Water stain on the ceiling is spreading', '/REPAIR'),
      'Suite 403 lies on top.',
      TASK_READ,
    ],
    ['edit guest request', item('/guest/edit', 'Baby cot before arrival', '/GUEST'), 'Baby cot', TASK_READ],
    [
      'edit complaint',
      item('/tmTool/complaints/edit', 'Noise from the bar after midnight'),
      'Second night in a row.',
      TASK_READ,
    ],
    [
      'housekeeping overview',
      '/housekeeping/overview',
      'Cleaning pending / In progress',
      /housekeeping\/works\.json/,
    ],
    [
      'housekeeping activity',
      '/housekeeping/overview?overviewType=activity',
      'Cleaning in progress',
      /housekeeping\/works\.json/,
    ],
    ['maintenance overview', '/ppm/overview', 'Boiler 1', /housekeeping\/works\.json/],
    ['assets', '/assets', 'Combi steamer', /assetManagement\/assets/],
    ['asset', '/assets/detail/111', 'Asset details', ASSET_READ],
    ['new reading', '/asset/add/measurement/111', 'Main water meter', ASSET_READ],
    ['new asset', '/assets/create/1', 'Make and model'],
    ['edit asset', '/assets/edit/111', 'Water meter', ASSET_READ],
    ['copy asset', '/assets/copy/111/1', 'Water meter', ASSET_READ],
    ['replace asset', '/assets/replace/111/1', 'Replaces “Main water meter', ASSET_READ],
    ['news', '/news', 'What shall we do for the staff party?', /news\.json/],
    ['ideas', '/ideas', 'Umbrellas to borrow at the door', /ideas\.json/],
    ['handovers', '/handovers', 'Boiler pressure is low again', /handover\.json/],
    ['moments', '/moments', 'Sunset over the harbour', /moments\.json/],
    ['moment', moment('/moments', 'Sunset'), 'Can we have this one for the website?', /moments\.json\/\d+/],
    ['new moment', '/moments/create/1', 'Take picture'],
    ['edit moment', moment('/moments/edit', 'Ten years'), 'happy anniversary', /moments\.json\/\d+/],
    ['chats', '/chat', 'Rooms of the day', /v2\/chat$/],
    ['conversation', chatPage('Rooms of the day'), '305 has no water pressure', /chat\/\d+\/messages$/],
    ['message reactions', reactionsPage, 'Jonas Weller', /messages\/\d+\/users$/],
    ['chat networks', '/chat/network-filter', 'All networks'],
    ['chat contacts', '/chat/contacts', 'Agnieszka Wójcik', /chat\/members/],
    ['new group chat', '/chat/creation/recipient-selection?networkFilter=1', 'Front Office', /chat\/members/],
    ['new group', '/chat/creation/add-info?networkFilter=1', 'Group name'],
    ['chat settings', '/chat/settings', 'App notification settings'],
    ['chat pushes', '/chat/settings/notifications?view=chat', 'New messages', /getPushSettings/],
    ['settings of a chat', chatPage('Heads of department', '/settings'), 'Leave chat', CHAT_READ],
    ['edit group', chatPage('Heads of department', '/edit'), 'Group name', CHAT_READ],
    [
      'participants',
      chatPage('Heads of department', '/participants'),
      'Edit participants',
      /chat\/\d+\/participants$/,
    ],
    [
      'edit participants',
      chatPage('Heads of department', '/recipient-selection?networkFilter=1'),
      'Front Office',
      /chat\/\d+\/recipients$/,
    ],
    ['chat media', chatPage('Rooms of the day', '/media'), '2 photos', /attachments$/],
    ['chat links', chatPage('Heads of department', '/media?activeTab=links'), '1 link', /links$/],
    ['chat files', chatPage('Rooms of the day', '/media?activeTab=files'), '1 file', /attachments$/],
    ['new news', '/news/create/1', 'Limit validity'],
    ['new idea', '/ideas/create/1', 'All members are recipients'],
    ['new handover', '/handovers/create/1', 'Recently contacted'],
    ['edit news', post('/news/edit', 'Fire drill on Thursday'), 'Limit validity', POST_READ],
    ['edit idea', post('/ideas/edit', 'A quieter breakfast room'), 'All members are recipients', POST_READ],
    [
      'edit handover',
      post('/handovers/edit', 'Front desk, early to late shift'),
      'With a checklist of 3 points',
      POST_READ,
    ],
    [
      'news post',
      post('/news/detail', 'What shall we do for the staff party?'),
      'Pick up to two.',
      POST_READ,
    ],
    [
      'idea',
      post('/ideas/detail', 'Motion sensors for the corridor lights'),
      'Tobias has ordered the sensors.',
      POST_READ,
    ],
    [
      'handover',
      post('/handover/detail', 'Front desk, early to late shift'),
      'Hand over the emergency phone',
      POST_READ,
    ],
    [
      'handover of a partner',
      post('/handover/detail', 'Our guest review of the week'),
      'Reply to the review',
      POST_READ,
    ],
    [
      'guest chat',
      post('/handover/detail', 'Can I park a camper van?', '/chat'),
      'We arrive on Friday.',
      POST_READ,
    ],
    ['handbook', '/handbooks?categoryID=6000', 'Kitchen and service', /handbook\.json/],
    ['article', article('Allergens at the breakfast buffet'), 'Never guess.', ARTICLE_READ],
    ['proposed article', article('Fire alarm: what to do'), 'Approval pending', ARTICLE_READ],
    ['new article', '/handbooks/create/1', 'Define accessibility'],
    ['edit article', article('Lost property', '/handbooks/edit'), 'How long we keep it', ARTICLE_READ],
    ['new version', '/newVersion', 'Continue with old version'],
  ]),
  ...of('attendant', [
    ['cleanings', '/housekeeping', 'Room 209', /allocatedWork\/getByUser/],
    ['cleaning', work('housekeeping', '204'), 'Start cleaning', /work\/details/],
    ['minibar', minibar('204'), 'Salted nuts', /searchMinibar/],
  ]),
  ...of('technician', [
    ['maintenance works', '/ppm', 'Service treadmills', /workGroups\/mine/],
    ['maintenance work', work('ppm', 'Boiler'), 'Sign the service card', /work\/details/],
  ]),
  ...of('newcomer', [['first-login settings', '/importantSettings', 'Welcome to the team']]),
  ...of('privacy', [['privacy terms', '/reconfirmPrivacy', 'Our privacy agreement has changed.']]),
]

/**
 * These are names of rows in the table above, compared as plain strings. A row that is renamed
 * there and not here drops out of keptScreens without any error. The order here does not matter,
 * since the filter keeps that of the table.
 */
const KEPT = [
  ...['home', 'dashboard', 'tasks', 'repair orders', 'guest requests', 'complaints', 'assets'],
  ...['news', 'ideas', 'handovers', 'moments', 'cleanings', 'maintenance works'],
  ...['housekeeping overview', 'maintenance overview'],
]

/** The screens that the phone keeps as it has last seen them. */
export const keptScreens = screens.filter(({ name }) => KEPT.includes(name))

/** In the middle of a login, which leads there by itself. */
const isMidLogin = (address: Screen['address']) =>
  address === '/importantSettings' || address === '/reconfirmPrivacy'

/**
 * The type promises at least one screen in a group, so a caller can log in for the first one
 * without checking that it exists.
 */
type Group = [who: string, screens: [Screen, ...Screen[]]]

const GROUP_SIZE = 12

/** The screens by who opens them, in groups small enough to be walked side by side. */
export function byLogin(chosen: Screen[] = screens, size = GROUP_SIZE): Group[] {
  // A Set keeps the order in which its values came, so the groups follow the first appearance of
  // each login in the table. Undefined is a value like the others here and makes the group of the
  // visitors. An empty choice gives no groups.
  const logins = new Set(chosen.map(({ login }) => login))
  return [...logins].flatMap((login) => {
    const groups: Group[] = []
    // The filter makes a new array, which the loop below may empty without taking screens out of
    // the caller's list.
    const rest = chosen.filter((screen) => screen.login === login)
    // Taking the first screen on its own proves to the compiler that the group is not empty. The
    // loop ends when shift finds nothing more and gives undefined.
    for (let first = rest.shift(); first; first = rest.shift()) {
      // Only the second and later groups carry a number. With 30 screens of the manager and a size
      // of 12, the groups are "manager", "manager (2)" and "manager (3)", with 12, 12 and 6
      // screens.
      const part = groups.length ? ` (${groups.length + 1})` : ''
      // One less than the size, because the first screen has already been taken from the rest. The
      // last group simply gets what is left.
      groups.push([`${login ?? 'visitor'}${part}`, [first, ...rest.splice(0, size - 1)]])
    }
    return groups
  })
}

/** Logs in as far as the screen needs it. Once is enough for all screens of that login. */
export async function logInFor(page: Page, { login, address }: Screen): Promise<void> {
  // The two screens in the middle of a login must not take this way. For them the credentials are
  // only submitted below, and the app is left where that leads.
  if (login && !isMidLogin(address)) return logIn(page, login)
  await page.goto('/')
  // A visitor stops before this with the start page loaded, and goTo then leads on from there.
  if (login) await submitLogin(page, login)
}

/** Whoever loads the page anew before their first settings begins with the login again. Its labels may be longer by now. */
export async function logInAnew(page: Page, { login, address }: Screen): Promise<void> {
  // Does nothing for the other screens, also not for the privacy terms, so a sweep can call it
  // after a reload without asking which screen it is on.
  if (!login || address !== '/importantSettings') return
  // The fields are found by their attributes and the form is sent with the Enter key, so that no
  // label or button text has to match.
  await page.locator('input[name=username]').fill(login)
  await page.locator('input[type=password]').fill('demo')
  await page.keyboard.press('Enter')
}

/**
 * The result has no "#!", which goTo adds. A function among the addresses throws here if the demo
 * lacks its item, so the failure comes before the browser goes anywhere.
 */
export const addressIn = (demo: Demo, address: Screen['address']): string =>
  typeof address === 'string' ? address : address(demo)

/** Goes to the screen without waiting for it. */
export async function goTo(page: Page, demo: Demo, { address }: Pick<Screen, 'address'>): Promise<void> {
  // Where the page already stands on the same path, only the part behind the "#" changes, and the
  // browser does not load the app anew. The screens in the middle of a login are left alone, as
  // the page should be there after logInFor.
  if (!isMidLogin(address)) await page.goto(`/#!${addressIn(demo, address)}`)
}

/**
 * Gives a locator and waits for nothing by itself. Hidden elements are dropped before the first is
 * taken; the other way round, a hidden copy of the text could come first and the screen would
 * never count as loaded. Taking one also matters because an expectation on a locator fails when
 * several elements match.
 */
export const loaded = (page: Page, { shows }: Screen): Locator =>
  page.getByText(shows).filter({ visible: true }).first()

/**
 * Needs logInFor to have run on this page for the login of the screen. In the middle of a login
 * there is nothing to navigate to, and what remains is the wait.
 */
export async function openScreen(page: Page, demo: Demo, screen: Screen): Promise<void> {
  await goTo(page, demo, screen)
  // The name goes along as the message, so that a failure in a sweep over many screens tells which
  // one did not load.
  await expect(loaded(page, screen), screen.name).toBeVisible()
}

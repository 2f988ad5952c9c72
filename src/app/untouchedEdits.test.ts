/*
 * Takes records as the server sends them, turns them into a form and straight into the body of a
 * save, and checks that nothing the member did not touch is lost or altered. The helpers ending in
 * "Again" each make this round trip for one kind, through the same converters in the order record,
 * form, body. A table pairs such trips with the part of the body that must come out, and two
 * further tests do the same for repeated dates in several time zones. The hotel set before each
 * test knows only some of the people that the records name.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clusterPayload, toClusterForm } from '@/analytics/clusters/clusterForm'
import { clustersApi } from '@/analytics/clusters/clustersApi'
import { toModule, type WireModule } from '@/analytics/dashboard/board/boardRecords'
import { editedModule, toModuleForm } from '@/analytics/dashboard/edit/editedModule'
import { loadedSchedule } from '@/analytics/reports/form/scheduleForm'
import { saveBodyOf as reportBody } from '@/analytics/reports/form/saveBody'
import { toSchedule, type WireSchedule } from '@/analytics/reports/schedule'
import { toForm } from '@/assets/form/assetForm'
import { saveBodyOf as assetBody } from '@/assets/form/saveBody'
import { applyEvent } from '@/calendar/form/model/applyEvent'
import { newEventForm } from '@/calendar/form/model/eventForm'
import { toEvent, type WireEvent } from '@/calendar/event/eventRecord'
import { toAsset, type WireAsset } from '@/common/assets/assetRecord'
import { fakeServer } from '@/core/http/fakeServer'
import { roomLocations } from '@/core/reference/roomLocations'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { toArticleDetail } from '@/handbook/article/articleAnswer'
import type { WireArticle } from '@/handbook/article/articleRecord'
import { applyArticle } from '@/handbook/form/model/applyArticle'
import { newArticleForm } from '@/handbook/form/model/articleForm'
import { saveBodyOf as articleBody } from '@/handbook/form/model/saveBody'
import { categoryOf } from '@/handbook/form/useArticleCategory'
import { loadProfile } from '@/home/profile/loadProfile'
import type { ProfileAnswer } from '@/home/profile/profileApi'
import { toPayload } from '@/home/profile/profilePayload'
import { applyPost } from '@/posts/form/model/applyPost'
import { newPostForm } from '@/posts/form/model/postForm'
import { saveBodyOf as postBody } from '@/posts/form/model/saveBody'
import type { PostKind } from '@/posts/post/postKinds'
import { toPost, type WirePost } from '@/posts/post/postRecord'
import { toGenericField, withStoredValue } from '@/tasks/fields/fieldValues'
import { applyItem, storedEntries } from '@/tasks/form/model/applyItem'
import { newForm } from '@/tasks/form/model/formRecord'
import { buildRequest } from '@/tasks/form/save/buildRequest'
import { toTask } from '@/tasks/item/toTask'
import type { WireTask } from '@/tasks/item/wireTask'

// This phone knows member 7 and group 5 of zub 1, but neither member 8 nor group 6, who are as real.
const counts = { userCount: 2, externalUserCount: 0, userStatesCount: {} }
/**
 * The offsets are minutes and count positive to the west, so -60 is one hour ahead of UTC. Member
 * 7 and group 5 are the only ones that a lookup can find.
 */
const hotel = {
  ID: 1,
  name: 'City',
  products: [],
  timezoneInfo: { offset_winter: -60, offset_summer: -120 },
  users: { 7: { ID: 7, name: 'Anna', homezubID: 1, isActivated: 1 } },
  groups: { 5: { ID: 5, zubID: 1, name: 'Team', isPublic: 1, ...counts } },
}

// Some converters read the zub from zubs and some from zubGlobals, so both are set to ID 1.
beforeEach(() => {
  zubs.set({ 1: hotel })
  vi.spyOn(zubGlobals, 'zub', 'get').mockReturnValue({ ID: 1, name: 'City', products: [] })
})
// Also takes back the TZ that the series test stubs, which would otherwise shift the dates of
// later tests.
afterEach(() => {
  zubs.set(null)
  vi.unstubAllEnvs()
})

/**
 * Brings a body into the form in which it travels: keys with undefined disappear and dates become
 * strings. The expectations are compared with that, not with the objects in memory.
 */
const sent = (body: unknown): unknown => JSON.parse(JSON.stringify(body))

/**
 * Fields given by a case override the defaults of the sample task, its type included.
 */
function taskAgain(wire: WireTask) {
  const event = toTask({ taskID: 3, dayID: 4, zubID: 1, type: 'TASK', title: 'Pool', ...wire })
  const { locationID: ID, location: name, locExtra: extra } = event
  // The place is resolved apart from the rest and spread last, so it replaces whatever applyItem
  // gave. For the unknown room 90 the entry has to be made from the item's own ID, name and extra;
  // the save then sends 90 and the extra "Lift" as location.
  const location = storedEntries(roomLocations, { ID, name, extra })
  return buildRequest({ ...newForm(event.type, 1), ...applyItem({ event }, 'future'), location }, event.type)
}

/**
 * Appointments have their own form and converter but share buildRequest with tasks, told apart by
 * the type EVENT.
 */
const eventAgain = (wire: WireEvent) =>
  buildRequest(
    { ...newEventForm(1, new Date()), ...applyEvent(toEvent({ taskID: 3, zubID: 1, ...wire }), 'future') },
    'EVENT',
  )

/**
 * Asynchronous because applyPost is; isNew: false makes this an edit of a stored post rather than
 * a new one.
 */
async function postAgain(kind: PostKind, wire: Partial<WirePost>) {
  const post = toPost(kind, { ID: 4, zubID: 1, title: 'Pool', readPublic: 0, ...wire })
  return postBody(kind, { ...newPostForm(1), ...(await applyPost(post, { isNew: false })) })
}

/**
 * The form is filled from two views of the same article, the converted detail and the raw record.
 */
function articleAgain(wire: Partial<WireArticle>) {
  const article = { ID: 4, zubID: 1, ...wire }
  return articleBody({ ...newArticleForm(1), ...applyArticle(toArticleDetail({ article }), article) })
}

/**
 * The save body needs the source beside the form, both from loadedSchedule. Values that this
 * client does not know, such as the duration "seasons", have to come out as they went in. A
 * repeatDay that arrives as the number 100 goes back as "0000100", padded to seven places, one for
 * each weekday.
 */
function reportAgain(wire: Partial<WireSchedule>) {
  const { form, source } = loadedSchedule(toSchedule({ ID: 7, ...wire }), {}, { ID: 1, timezone: '' })
  return reportBody(form, source, [])
}

/**
 * Goes through clustersApi.list so that its reading of the answer is tested as well. PHP-like
 * shapes have to be evened out: the map { 1: "housekeeping" } is saved as the list
 * ["housekeeping"].
 */
async function clusterAgain(wire: object) {
  fakeServer(() => ({ areas: [{ ID: 3, name: 'Coast', ...wire }] }))
  const [cluster] = await clustersApi.list()
  return clusterPayload(toClusterForm(cluster))
}

/**
 * Loading a profile asks for more than the settings, so other paths are answered with an empty set
 * of languages. `answer` is spread last and can replace the plain user.
 */
async function profileAgain(answer: Partial<ProfileAnswer>) {
  fakeServer(({ path }) =>
    path.startsWith('user/settings.json')
      ? { success: true, user: { ID: 7, homezubID: 1 }, ...answer }
      : { success: true, languages: {} },
  )
  // As an admin with a visible email, so that neither condition keeps fields out of the payload.
  return toPayload((await loadProfile(7)).profile, { isAdmin: true, isEmailHidden: false })
}

/**
 * The module is used twice, as the source of the form and as the base that the form is applied to.
 * Options that the form does not show can only survive through that base.
 */
function moduleAgain(settings: WireModule['settings']) {
  const module = toModule({ ID: 1, settings })
  return editedModule(module, toModuleForm(module))
}

/**
 * IDs come as strings here and have to leave as numbers, as `kept` has them. Each list pairs one
 * ID that the phone knows with one that it does not: a save that dropped unknown people would lose
 * 8 and 6.
 */
const everybody = { user: ['7', '8'], groups: ['5', '6'] }
const kept = { user: [7, 8], group: [5, 6] }
const entry = (recipientType: string, recipientID: number) => ({ recipientType, recipientID })
/**
 * The same four recipients as a list of entries. Sorted by type and ID, so the results can be
 * compared with fixed lists.
 */
const entries = [entry('group', 5), entry('group', 6), entry('user', 7), entry('user', 8)]
const review = { reviewStartDate: 1_800_000_000 }
const reviewers = { reviewRecipients: { users: [7, 8], groups: [5, 6] } }
/**
 * Gives seconds, not milliseconds: "2026-06-30" becomes 1782777600. The "Z" makes the result
 * independent of the time zone of the machine.
 */
const midnightUTC = (day: string) => new Date(`${day}T00:00Z`).getTime() / 1000
const lastDay = midnightUTC('2026-06-30')
/**
 * The rate and the weekdays are strings as the server sends them; `repeated` expects them as the
 * numbers 1 and [1, 4], and the end as "@" followed by seconds.
 */
const weekly = { type: 'weekly', rate: '1', end: lastDay, dayOfWeek: ['1', '4'] } as const
const repeated = {
  timeOptions: { repeatType: 'weekly', repeatEndDate: `@${lastDay}`, rate: 1, dayOfWeek: [1, 4] },
}
/**
 * Chosen so that the phone's zone matters: at 22:00 UTC it is still Monday in Berlin and Los
 * Angeles but already Tuesday in Dubai and Auckland. A weekday taken from the phone's clock would
 * be wrong there.
 */
const lateOnMonday = new Date('2026-03-02T22:00Z').getTime() / 1000
const asked = toGenericField({ name: 'asked', type: 'user_group' })

// Each row holds two parts of the test's name, the round trip and the expected part of the body.
// The trips are functions because the table is built before beforeEach has set the zubs.
// toMatchObject ignores additional keys of objects but compares arrays in full, so a recipient too
// many fails as surely as one too few.
it.each<[form: string, held: string, save: () => unknown, expected: object]>([
  [
    'a task',
    'people whom the phone does not know',
    () => taskAgain({ realRecipients: everybody, observers: everybody }),
    { recipients: kept, observers: kept },
  ],
  [
    'a repair order',
    'a room that the phone has yet to hear of',
    () => taskAgain({ type: 'REPAIR', locationID: '90', location: 'New wing', locExtra: 'Lift' }),
    { basicData: { locationID: 90, location: 'Lift' } },
  ],
  [
    'a guest request',
    'an escalation to others',
    () =>
      taskAgain({
        type: 'GUEST',
        escalationSettings: [
          { escalationMinutes: 60, escalationType: 'createTime', otherRecipients: everybody },
        ],
      }),
    { escalationSettings: [{ escalationMinutes: 60, otherRecipients: kept }] },
  ],
  [
    'a tool entry',
    'a field that names people',
    () =>
      buildRequest(
        {
          ...newForm('TOOL1', 1),
          additionalFields: [withStoredValue(asked, '[{"type":"user","ID":8},{"type":"group","ID":"6"}]')],
        },
        'TOOL1',
      ),
    {
      basicData: {
        additionalFields: [
          {
            name: 'asked',
            value: [
              { type: 'group', ID: 6 },
              { type: 'user', ID: 8 },
            ],
          },
        ],
      },
    },
  ],
  ['an appointment', 'recipients', () => eventAgain({ recipients: everybody }), { recipients: kept }],
  [
    'an appointment',
    'its publicity as a flag',
    () => eventAgain({ isPublic: true }),
    { basicData: { isPublic: 1 } },
  ],
  [
    'an appointment',
    'no reminders',
    () => eventAgain({ reminder: [] }),
    { notificationOptions: { role: { CREATER: 'no', RECIPIENTS: 'no', SUBSCRIBER: 'no' } } },
  ],
  ...(['news', 'idea', 'handover'] as const).flatMap((kind): [string, string, () => unknown, object][] =>
    [everybody, entries].map((recipients) => [
      kind,
      `recipients as a ${Array.isArray(recipients) ? 'list' : 'set'}`,
      () => postAgain(kind, { recipients }),
      // News goes to groups alone.
      { groupRecipients: [5, 6], recipients: kind === 'news' ? [] : [7, 8] },
    ]),
  ),
  [
    'a handover',
    'further readers',
    () => postAgain('handover', { additionalReaders: entries }),
    { groupsAllowed: [5, 6] },
  ],
  [
    'an article',
    'reviewers as members and groups',
    () =>
      articleAgain({
        ...review,
        reviewRecipients: [{ ID: 7, gender: 'female' }, { ID: '8', isDummy: true }, { ID: 5 }, { ID: '6' }],
      }),
    reviewers,
  ],
  [
    'an article',
    'reviewers as a map of them',
    () =>
      articleAgain({
        ...review,
        reviewRecipients: {
          0: { ID: 7, gender: null },
          3: { ID: 8, isDummy: true },
          4: { ID: 5 },
          5: { ID: 6 },
        },
      }),
    reviewers,
  ],
  [
    'an article',
    'a category that the phone has yet to hear of',
    () => articleBody({ ...newArticleForm(1), category: categoryOf({ categoryID: 90 }) }),
    { category: 90 },
  ],
  [
    'an article',
    'reviewers as entries',
    () => articleAgain({ ...review, reviewRecipients: entries }),
    reviewers,
  ],
  [
    'an article',
    'reviewers as they were sent',
    () => articleAgain({ ...review, reviewRecipients: { users: ['7', '8'], groups: ['5', '6'] } }),
    reviewers,
  ],
  [
    'an article',
    'rights and notifications',
    () =>
      articleAgain({
        notify: ['individualSelection'],
        recipients: ['8'],
        groupRecipients: ['6'],
        rights: { read: { base: 2, ...everybody }, edit: { base: 3, user: ['8'], groups: [] } },
      }),
    {
      recipients: [8],
      groupRecipients: [6],
      userRights: { read: [7, 8], edit: [8] },
      groupRights: { read: [5, 6], edit: [] },
    },
  ],
  ...(
    [
      [{ ID: 8, name: 'Marek' }, { recipient: 8 }],
      [{ ID: 6, name: 'Lifts', meta: {}, isPublic: 1 }, { groupRecipient: 6 }],
    ] as const
  ).map(([person, expected]): [string, string, () => unknown, object] => [
    'an asset',
    `${person.name} as responsible`,
    () => {
      // The entry does not say whether it is a member or a group. The one with meta has to be
      // saved as groupRecipient, the other as recipient.
      const wire: WireAsset = { ID: 2, zubID: 1, recipientList: [person] }
      return assetBody(toForm(toAsset(wire), 'edit'), [])
    },
    expected,
  ]),
  [
    'a report',
    'recipients',
    () =>
      reportAgain({
        outputAs: 'handover',
        recipients: [{ ID: 7 }, { ID: '8' }, { ID: 5, meta: {} }, { ID: 6, meta: {} }],
      }),
    { recipients: kept },
  ],
  [
    'a report',
    'a span, columns and filters of another client',
    () =>
      reportAgain({
        meta: {
          filters: {
            duration: 'seasons',
            fromDate: '01.02.2026',
            toDate: '28.02.2026',
            reportColumns: ['99'],
          },
          reportFilterDetails: [{ key: 'room', operator: 'between', value: '1', valueTo: '9' }],
        },
      }),
    {
      meta: {
        filters: { duration: 'seasons', fromDate: '01.02.2026', toDate: '28.02.2026', reportColumns: ['99'] },
        reportFilterDetails: [{ key: 'room', operator: 'between', value: '1', valueTo: '9' }],
      },
    },
  ],
  [
    'a weekly report',
    'its days as a number',
    () => reportAgain({ isRepeat: 'Y', repeatBasis: 'weekly', repeatDay: 100 }),
    { repeatDay: '0000100' },
  ],
  [
    'a cluster',
    'members and groups with their tools',
    () => clusterAgain({ users: { 7: ['member'], 8: { 1: 'housekeeping' } }, groups: { 6: [] } }),
    { users: { 7: ['member'], 8: ['housekeeping'] }, groups: { 6: [] } },
  ],
  [
    'a cluster',
    'nobody',
    () => clusterAgain({ users: [], groups: [] }),
    { areaID: 3, name: 'Coast', zubs: [] },
  ],
  [
    'a profile',
    'substitutes',
    () =>
      profileAgain({
        absence: { startTime: midnightUTC('2030-01-02'), endTime: midnightUTC('2030-01-05') },
        absenceStandIn: [
          { type: 'group', standInID: 6 },
          { type: 'projectUser', standInID: 8 },
        ],
      }),
    { standInList: ['group_6', 'projectUser_8'] },
  ],
  [
    'a dashboard module',
    'options that the sheet does not show',
    () =>
      moduleAgain({
        moduleType: 'statistics',
        config: { type: 'states', title: 'Ours', options: { tmType: 'REPAIR', range: '45' }, height: 300 },
      }),
    {
      title: 'Ours',
      config: { type: 'states', title: 'Ours', options: { tmType: 'REPAIR', range: '45' }, height: 300 },
    },
  ],
])('%s keeps %s when it is saved untouched', async (_form, _held, save, expected) => {
  // Some trips return a promise and some a plain value; await takes both.
  expect(sent(await save())).toMatchObject(expected)
})

it.each(['Europe/Berlin', 'Asia/Dubai', 'Pacific/Auckland', 'America/Los_Angeles'])(
  'a series keeps its days when a phone in %s saves it untouched',
  (zone) => {
    // Node reads TZ anew when it changes, so dates made from here on are in the phone's zone while
    // the hotel stays as it is.
    vi.stubEnv('TZ', zone)
    expect(sent(taskAgain({ deadline: lateOnMonday, repeat: weekly }))).toMatchObject(repeated)
    expect(
      sent(eventAgain({ startTime: lateOnMonday, endTime: lateOnMonday + 3600, repeat: weekly })),
    ).toMatchObject(repeated)

    // For an all-day appointment the start, end and last day are sent as calendar dates, and
    // midnight UTC is the sharpest test of them: in Los Angeles it is still the day before, so
    // formatting in the phone's zone would give 01.03.2026.
    const days = { startTime: midnightUTC('2026-03-02'), endTime: midnightUTC('2026-03-03') }
    expect(sent(eventAgain({ ...days, isAllDay: 1, repeat: weekly }))).toMatchObject({
      timeOptions: { startDate: '02.03.2026', endDate: '03.03.2026', repeatEndDate: '30.06.2026' },
    })
  },
)

it('ends a series on its last day at a hotel west of Greenwich too', () => {
  // Replaces the hotel of beforeEach by one 300 minutes behind UTC. Midnight UTC on 30 June is
  // still 29 June there, so the end has to move by 5 × 3600 seconds, from 1782777600 to
  // 1782795600, to fall on the last day.
  zubs.set({ 1: { ...hotel, timezoneInfo: { offset_winter: 300, offset_summer: 240 } } })
  expect(sent(taskAgain({ deadline: lateOnMonday, repeat: weekly }))).toMatchObject({
    timeOptions: { repeatEndDate: `@${lastDay + 5 * 3600}` },
  })
})

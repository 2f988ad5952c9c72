/*
 * Feeds the record readers awkward but legal wire data and compares what comes out. The first
 * table reads a minimal record twice, as it stands and through a proxy that answers null for the
 * absent fields, and expects one result. The second reads data once with arrays and once with the
 * arrays turned into maps. The single tests after them pin exact values: flags in several
 * spellings, "0" for nothing, and an empty list where a record belongs. The readers are called
 * directly, with no server in between.
 */
import { expect, it } from 'vitest'
import { toEvent } from '@/calendar/event/eventRecord'
import { toAssetConfiguration } from '@/common/assets/assetConfiguration'
import { toAsset } from '@/common/assets/assetRecord'
import { toComment, toCommentPool } from '@/common/comments/commentRecord'
import { toLabel } from '@/common/housekeeping/setup/labelRecord'
import { toRoutine } from '@/common/housekeeping/setup/setupState'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { passwordPolicy } from '@/common/password/passwordPolicy'
import { toPickedAsset } from '@/common/pickers/assets/pickedAsset'
import { toPoll } from '@/common/polls/pollRecord'
import { toReactionPool } from '@/common/reactions/reactionRecord'
import { toDraftItem, toTemplate } from '@/common/templates/templateRecord'
import { toUser } from '@/core/members/records'
import { readTypeFields } from '@/core/reference/typeNode'
import { toZubGlobals } from '@/core/zubs/records'
import { mergeTools } from '@/core/zubs/tmTools'
import { toArticle, toVersion } from '@/handbook/article/articleRecord'
import { toResult, type WireResult } from '@/home/search/searchResult'
import { toSmartTag } from '@/home/smartTags/tagRecord'
import { creationRights } from '@/home/profile/loadProfile'
import { toSlide } from '@/home/announcements/slides'
import { timeWindowOf } from '@/housekeeping/list/guestFacts'
import { toStatusChange, toWorkGroup, toWorkUnit } from '@/housekeeping/works/workWire'
import { toWorkTime } from '@/housekeeping/workTime/workTimeApi'
import { toPost } from '@/posts/post/postRecord'
import { toRoles } from '@/posts/post/postRoles'
import { toNotification } from '@/shell/notifications/notificationRecord'
import { toRecipientSet } from '@/shell/recipients/recipientSet'
import { toEntry } from '@/shell/watchList/watchListEntry'
import { readChecklist, readQuest, readResponse } from '@/tasks/checklist/wire'
import { toCustomField, toDataType } from '@/tasks/fields/dataTypes/records'
import { toGenericField } from '@/tasks/fields/fieldValues'
import { toTask } from '@/tasks/item/toTask'
import { toDetail } from '@/tasks/item/tasksApi'

/** The record with null in every other field that a reader asks for. */
const withNulls = <Wire extends object>(wire: Wire): Wire =>
  new Proxy(wire, {
    // `in` also finds inherited members, so methods such as toString still work, and symbols pass
    // through untouched. With { ID: 1 }, wire.ID gives 1 and wire.name gives null. Just property
    // reads are answered this way: Object.keys, spreading and `in` still see the real keys, and
    // nested objects are not wrapped.
    get: (target, key, receiver): unknown =>
      key in target || typeof key === 'symbol' ? Reflect.get(target, key, receiver) : null,
  })

/** What a screen can tell apart. Keys that a reader counts up are not part of the record. */
const settled = (record: unknown): unknown =>
  JSON.parse(
    JSON.stringify(record, (key, value: unknown) => (key === 'key' ? undefined : (value ?? undefined))),
  )

/**
 * Both reads are functions, so a reader that throws fails its own case and not the building of the
 * table.
 */
type Edge = [name: string, read: () => unknown, readWithNulls: () => unknown]

/** `required` holds the fields without which the server never sends the record. */
const edge = <Wire extends object>(read: (wire: Wire) => unknown, required: Wire): Edge => [
  read.name,
  () => read(required),
  () => read(withNulls(required)),
]

// A reader passed by reference brings its own name, which `edge` takes for the test title. The
// values beside it are the smallest record that the reader must cope with; a field added there is
// no longer tested as missing or null.
it.each([
  edge(toTask, { taskID: 1 }),
  edge(toArticle, { ID: 1 }),
  edge(toVersion, {}),
  edge(toRecipientSet, {}),
  edge(readChecklist, { ID: 1 }),
  edge(readQuest, { ID: 1 }),
  edge(readResponse, { questID: 1 }),
  edge(toCustomField, { ID: 1, name: 'Size', fieldType: 'string' }),
  edge(toDataType, { ID: 1, name: 'Lift' }),
  edge(toGenericField, { name: 'guest', type: 'string' }),
  edge(readTypeFields, {}),
  edge(toWorkGroup, { ID: 1, routineType: 'housekeeping', workStatus: 'open', date: '05.03.2026' }),
  edge(toWorkUnit, { ID: 1, type: 'location' }),
  edge(toWorkTime, { type: 'work', startTime: 1000 }),
  edge(toRoutine, { ID: 1, name: 'Cleaning', type: 'housekeeping', enabled: 1 }),
  edge(toLabel, { ID: 1, name: 'Rush', color: 'red', activationStatus: 'activated' }),
  edge(toAsset, { ID: 1, zubID: 1 }),
  edge(toPickedAsset, { ID: 1, zubID: 1, name: 'Boiler' }),
  edge(toAssetConfiguration, {}),
  edge(toComment, { ID: 1, createTime: 1000 }),
  edge(toCommentPool, { ID: 1 }),
  edge(toReactionPool, {}),
  edge(toPoll, { ID: 1, title: 'Party', createrID: 2, createTime: 1000, answers: [] }),
  edge(toTemplate, { ID: 1, itemType: 'TASK', itemID: 2, zubID: 1 }),
  edge(toDraftItem, { ID: 1 }),
  edge(toNotification, { hash: 'a', itemType: 'task', timestamp: 1000 }),
  edge(toEntry, { itemID: 1, itemType: 'task', zubID: 1 }),
  edge(toSmartTag, { ID: 1, code: 'lifts' }),
  edge(
    function searchResult(wire: WireResult) {
      // The function is named because `edge` titles a case by `read.name`; an arrow function
      // written in this place would have an empty name.
      return toResult(wire)
    },
    { ID: 1, type: 'task' },
  ),
  edge(toUser, { ID: 1, homezubID: 1, name: 'Ada' }),
  edge(toZubGlobals, { ID: 1, name: 'City', products: [] }),
])(
  '%s reads a record whose optional fields are missing, and one where they are null',
  (_, read, readNulls) => {
    // Null and undefined count as equal here, because `settled` drops both from objects. A reader
    // that gives '' or 0 for a missing field but null for a null one fails.
    expect(settled(readNulls())).toEqual(settled(read()))
  },
)

/** As PHP writes a list that has lost some of its entries. */
const withMaps = (value: unknown): unknown =>
  JSON.parse(JSON.stringify(value), (_, one: unknown) =>
    Array.isArray(one) ? Object.fromEntries(one.map((entry, index) => [index * 2 + 1, entry])) : one,
  )

/**
 * Both reads run while the table is built, not inside a test. ['Anna', 'Ben'] reaches the second
 * read as { 1: 'Anna', 3: 'Ben' }: the keys have gaps and do not start at 0, so neither a length
 * nor an index from 0 works on it. Nested lists are converted too, and so is a wire value that is
 * itself a list.
 */
const lists = <Wire>(name: string, read: (wire: Wire) => unknown, wire: Wire): [string, unknown, unknown] => [
  name,
  read(wire),
  // What the server really sends has no type.
  read(withMaps(wire) as Wire),
]

const FILE = { ID: 1, title: 'a.pdf', role: 'attachement' }

// Small arrow functions adapt readers that need more than the wire value. What they add stays an
// array in both reads: the list around the tool, and the groups [4] handed to the password policy.
// The affectedGroups inside the rules do change, from [4] to { 1: 4 }.
it.each([
  lists('a notification', toNotification, {
    hash: 'a',
    itemType: 'moment',
    timestamp: 1000,
    texts: ['Anna', 'Ben'],
    actions: [{ isSystem: '1' }],
    actionTypes: ['addMoment'],
    notificationIDs: [3],
  }),
  lists('recipients', toRecipientSet, [{ recipientType: 'group', recipientID: '4' }]),
  lists('an appointment', toEvent, { taskID: 1, attachements: [FILE] }),
  lists('who likes a post', toRoles, [{ objID: '3', roles: ['liker'] }]),
  lists('who ignores an item', ignoreFeature.init, [{ objID: '3', roles: ['ignorer'] }]),
  lists('a change in housekeeping', toStatusChange, { newStatus: 'done', flags: ['extraWork'] }),
  lists('what a partner offers', (post) => toPost('handover', post), {
    ...{ ID: 1, zubID: 1 },
    actions: [{ action: 'reply', fields: [{ field: 'text', type: 'text' }] }],
  }),
  lists('a task tool', (tool) => mergeTools([tool]), {
    ...{ key: 'lost', name: 'Lost', titleListing: 'Lost', titleDetail: 'Lost', baseCtrl: 'lost' },
    ...{ v2_tasks_type: 'LOST', productName: 'lost', accessedType: 'lost' },
    trees: [{ key: 'places', additionalFields: [{ name: 'shelf' }] }],
  }),
  lists('a type', readTypeFields, { configOptions: ['showNameOnChilds'], notificationConfig: ['comment'] }),
  lists('password rules', (rules) => passwordPolicy.get(rules, [4]).getPolicy(), [
    { affectedGroups: [4], charCount: 12 },
  ]),
])('reads the lists of %s also as maps', (_, asLists, asMaps) => {
  // The reading of the arrays is the yardstick; neither result is spelled out. `settled` drops
  // properties called `key` at every depth, so the keys of the tool and its trees take no part in
  // the comparison.
  expect(settled(asMaps)).toEqual(settled(asLists))
})

it('keeps the order of a walk, however the flag is sent', () => {
  // '0' is a non-empty string and so truthy in JavaScript; a plain truth test would turn it into
  // true.
  const orders = [true, 1, '1', '0', null].map((fixedOrder) => readChecklist({ fixedOrder }).fixedOrder)
  // A null flag comes out as undefined, not false, so "not stated" stays apart from "switched
  // off".
  expect(orders).toEqual([true, true, true, false, undefined])
})

it('takes "0" for none or no: a message to a guest has not failed, and nobody may create members', () => {
  // The four fields arrive alike as strings but leave as two types: `error` becomes a boolean, the
  // others become numbers.
  const statusInformation = { error: '0', read: '0', delivered: '0', sent: '1000' }
  const status = { error: false, read: 0, delivered: 0, sent: 1000 }
  expect(toComment({ ID: 1, createTime: 1, statusInformation }).statusInformation).toEqual(status)
  expect(toReactionPool({ reactionTypeID: '0' }).reactionTypeID).toBeNull()
  const late = { ID: 1, name: 'Late', color: 'red', activationStatus: 'activated' } as const
  // An etaStart of "0" with no end beside it must not blank the text, since the etd fields still
  // hold a span.
  expect(
    timeWindowOf(toLabel({ ...late, options: { etaStart: '0', etdStart: '720', etdEnd: '840' } })),
  ).not.toBe('')
  // The two wire names are not built alike: one starts with "create", the other with "canCreate".
  // Both come out under a "canCreate" name, and "0" must end as false for each.
  const actions = { createInternalUser: '0', canCreateExternalUser: '0' }
  const zub = { ID: 1, name: 'City', products: [], userProfileRestrictions: { actions } }
  expect(creationRights(zub)).toEqual({ canCreateInternalUser: false, canCreateExternalUser: false })
})

it('reads an empty record like a missing one', () => {
  // PHP writes an empty associative array as [], the same as an empty list. That value is truthy,
  // so a check for presence alone would take it for a record.
  const event = { taskID: 1 }
  expect(toDetail({ success: true, event, asset: [] }).asset).toBeUndefined()
  // The empty value differs by reader: null for this pool, undefined for the asset of a detail or
  // a work unit.
  expect(toAsset({ ID: 1, zubID: 1, attachementPool: [] }).attachementPool).toBeNull()
  expect(toWorkUnit({ ID: 1, type: 'location', asset: [] }).asset).toBeUndefined()
  const announcement = { ID: 1, itemType: 'news', itemID: 2, headline: 'Party', expiration: 'never' }
  // The check is that an empty predefinedImg does not stop the slide from being read; the image
  // itself is not looked at.
  expect(toSlide({ ...announcement, imgType: 'predefined', predefinedImg: [] }, 300).headline).toBe('Party')
})

/*
 * Puts items into a demo whose fields are filled as fully as their kind allows, so that an edit
 * which loses or alters a field can be noticed. The records `content`, `post`, `article`,
 * `version` and `asset` hold the values; `ofTaskFamily` and `ofPost` turn the first two into
 * entries of the list, and the other kinds are written out there. `add` stores one item with a
 * picture and gives the address of its edit form, together with `read`. Calling `read` before and
 * after an edit shows what the edit did to the stored data.
 */
import { counterOf, newAsset, type DemoAsset } from '../../demo-server/assets/model'
import { assetsOf, FIELD } from '../../demo-server/assets/seed'
import { ASSET_TYPE, assetTypeID } from '../../demo-server/assets/types'
import { CALENDAR } from '../../demo-server/calendar/calendars'
import { DAY, dayFromToday, HOUR } from '../../demo-server/clock'
import { addPicture } from '../../demo-server/files/store'
import { addArticle, addVersion, currentOf, type DemoArticle } from '../../demo-server/handbook/store'
import { GROUP, USER, ZUB } from '../../demo-server/hotel/ids'
import { addMoment } from '../../demo-server/moments/store'
import { ideaCategoriesOf } from '../../demo-server/posts/ideaCategories'
import { addPost, type DemoPost } from '../../demo-server/posts/store'
import { PLACE } from '../../demo-server/reference/locations'
import { GUEST_TYPE, REPAIR_TYPE, TASK_CATEGORY } from '../../demo-server/reference/typeTrees'
import type { Demo } from '../../demo-server/state'
import { dayIdOf } from '../../demo-server/tasks/series'
import { addTask, findTask } from '../../demo-server/tasks/store'
import { audience, DEFAULT_OPTIONS, type TaskContent } from '../../demo-server/tasks/task'
import { DATA_TYPE, dataTypesOf } from '../../demo-server/types/dataTypes'
import { COMPLAINT_TYPE } from '../../demo-server/types/toolTrees'
import type { PostKind } from '../../src/posts/post/postKinds'
import { recordOf } from '../../src/lib/collections/recordOf'
import { attachmentsOf, createPool } from '../../demo-server/uploads/pools'

/**
 * All kinds carry these words: as a title, as the name of the asset, and as the text of the
 * moment, which is given no title.
 */
export const TITLE = 'As it was'

/**
 * Runs within each `add` and not once for the module, since the picture and its pool belong to one
 * demo.
 */
const door = (demo: Demo) => createPool(demo, [addPicture(demo, 'Door')])
/** An edit may put the same files into another pool. */
const filesIn = (demo: Demo, poolID?: number) => ({ files: attachmentsOf(demo, poolID) })

interface WholeItem {
  name: string
  hasDrafts?: true
  /** Makes one in which every field says something else than in a new one. Gives where it is edited, and what is stored of it. */
  add: (demo: Demo) => { address: string; read: () => object }
}

/**
 * `some` and `others` have no user and no group in common, so recipients and observers that got
 * mixed up would show.
 */
const some = audience([USER.technician, USER.attendant], [GROUP.kitchen])
const others = audience([USER.reception], [GROUP.service])
/**
 * Fifteen hours into the ninth day from today. The end of the series is reckoned from it, 60 days
 * later, so the two move together.
 */
const deadline = dayFromToday(9) + 15 * HOUR

/** What an item of the task family can say. A kind without some of it leaves that out. */
const content: Required<Omit<TaskContent, 'type' | 'attachementPoolID' | 'checklistID'>> = {
  title: TITLE,
  zubID: ZUB.city,
  createrID: USER.reception,
  text: '<p>Behind the door</p>',
  createTime: dayFromToday(-3),
  deadline,
  repeat: {
    type: 'weekly',
    rate: 2,
    end: (dayIdOf(deadline) + 60) * DAY,
    isAllDay: false,
    dayOfWeek: [1, 3, 5],
  },
  priority: 'high',
  categoryID: TASK_CATEGORY.safety,
  catExtra: '',
  locationID: PLACE.bar,
  locExtra: 'Left door',
  isPublic: false,
  isDraft: false,
  realRecipients: some,
  observers: others,
  dispatcher: audience([USER.dispatcher]),
  options: {
    finishType: 'coop',
    needsAcception: true,
    needsEvaluation: true,
    needsResult: true,
    recipientEdit: true,
    recipientDiscard: true,
    privateResult: true,
    allowReopen: 'C',
    notificationType: 'NONE',
  },
  completeEarly: { step: 3, type: 'days' },
  completeSubsequently: { step: 5, type: 'hours' },
  tags: ['door', 'brass'],
  includeInAnalytics: true,
  additionalFields: { guestName: 'Ms Okafor', compensation: 20 },
  assetID: 105,
  appointment: { calendarID: CALENDAR.training, duration: 5400, isAllDay: false, hasParticipation: true },
  passed: {
    reminder: { CREATER: '60', RECIPIENTS: '15' },
    notificationConfig: {
      commentCreater: false,
      commentSubscriber: true,
      commentRecipient: false,
      stateChangeCreater: true,
      stateChangeSubscriber: false,
      stateChangeRecipient: true,
      createCreater: true,
      createSubscriber: false,
      createRecipient: false,
    },
    escalationTime: dayFromToday(-3),
    escalationSettings: [
      {
        escalationMinutes: 120,
        escalationType: 'deadline',
        toCreator: false,
        toRecipients: true,
        toSubscribers: true,
        otherRecipients: audience([USER.supervisor]),
      },
    ],
  },
}

/**
 * Sets all six kinds of value to null and then lays `own` over them, so the order of the spreads
 * matters. `value(2, { booleanValue: 1 })` has `booleanValue` 1, and null for the string, text,
 * number, date and datetime.
 */
const value = (customFieldID: number, own: object) => ({
  customFieldID,
  ...recordOf(
    ['string', 'text', 'number', 'date', 'datetime', 'boolean'].map((type) => `${type}Value`),
    () => null,
  ),
  ...own,
})
const liftFault = [
  value(1, { stringValue: 'Service' }),
  value(2, { booleanValue: 1 }),
  value(3, { stringValue: 'E17' }),
]

/**
 * Builds an entry from `content` in two steps: the fields named in `without` are dropped, then
 * those in `own` are laid over the rest. A field may therefore stand in both. The appointment
 * drops `repeat` with the rest of `ofWork` and gets it back through `own`.
 */
const ofTaskFamily = (
  name: string,
  address: (taskID: number, dayID: number) => string,
  type: string,
  {
    without,
    hasDrafts,
    ...own
  }: Partial<TaskContent> & Pick<WholeItem, 'hasDrafts'> & { without: (keyof TaskContent)[] },
): WholeItem => ({
  name,
  hasDrafts,
  add(demo) {
    // `some` with a comparison, as `includes` would not accept a plain string for a list of field
    // names.
    const kept = Object.entries(content).filter(([field]) => !without.some((one) => one === field))
    // `Object.fromEntries` loses the types of the single fields, so these three are named again
    // for the type check. They stay even if `without` lists them.
    const fields = { ...Object.fromEntries(kept), title: TITLE, zubID: ZUB.city, createrID: USER.reception }
    const attachementPoolID = door(demo)
    // `own` comes last and wins. It replaces whole fields and does not merge them, which is why
    // the entries below spread `content.options` or `content.passed` themselves where they change
    // one part.
    const { taskID, dayID, eventID } = addTask(demo, { ...fields, type, attachementPoolID, ...own })
    // The values of custom fields are kept apart from the task, under its event ID. Of the entries
    // below, the repair order is the one that names a data type.
    if (own.passed?.dataTypeID) dataTypesOf(demo).values.set(eventID, liftFault)
    return {
      address: address(taskID, dayID),
      // Looks the task up at each call, so it sees what an edit has stored even if the task was
      // replaced by a new object. If it is gone, only the files and the values are left in the
      // answer.
      read: () => {
        const { attachementPoolID: poolID, ...whole } = findTask(demo, { taskID, dayID }) ?? {}
        return { ...whole, ...filesIn(demo, poolID), values: dataTypesOf(demo).values.get(eventID) }
      },
    }
  },
})

/**
 * `as const` keeps the four names as literals. As plain strings they could not be spread into
 * `without`, which takes only names of task fields.
 */
const ofWork = ['repeat', 'completeEarly', 'completeSubsequently', 'appointment'] as const

/** What all kinds of post can say. */
const post: Required<
  Omit<DemoPost, 'ID' | 'kind' | 'poolID' | 'checklistID' | 'guestName' | 'apiType' | 'jobs'>
> = {
  title: TITLE,
  zubID: ZUB.city,
  createrID: USER.manager,
  createTime: dayFromToday(-3),
  text: '<p>Behind the door</p>',
  tags: 'door,brass',
  readPublic: 0,
  recipients: audience([], [GROUP.kitchen]),
  additionalReaders: [],
  recipientEdit: true,
  type: '',
  isDraft: false,
  templateID: null,
  deactivate: '',
  deactivateOn: 0,
  deactivateActivity: 0,
  deactivateTime: 0,
  updateHistory: [],
  readTimes: {},
  likes: {},
  unreadFor: [],
  archiverIDs: [],
  ignorerIDs: [],
  categoryID: 0,
  status: { color: 'blue', reason: '<p>On Monday</p>', createTime: dayFromToday(-2), userID: USER.manager },
}

const ofPost = (name: string, kind: PostKind, own: Partial<DemoPost>): WholeItem => ({
  name,
  hasDrafts: true,
  // Lays `own` over the common fields, so the handover ends on a date and the news post after a
  // time, while the idea stays as `post` has it.
  add(demo) {
    const [category] = ideaCategoriesOf(demo).list
    // Only ideas get a category, the first in the demo's list. News and handovers have 0.
    const categoryID = kind === 'idea' ? category?.ID : 0
    const poolID = door(demo)
    const whole = addPost(demo, { ...post, kind, categoryID, poolID, ...own })
    // The path is the plural of the kind except for news, so an idea with ID 7 is edited at
    // "/ideas/edit/7".
    return {
      address: `/${{ news: 'news', idea: 'ideas', handover: 'handovers' }[kind]}/edit/${whole.ID}`,
      // Gives the object itself and no copy. To compare before with after, the first answer has to
      // be copied, or both would be the same object.
      read: () => whole,
    }
  },
})

/**
 * One user and one group for reading and editing alike; only `base` differs, 3 for the one and 2
 * for the other.
 */
const right = (base: number) => ({ base, user: [USER.technician], groups: [GROUP.kitchen] })

/**
 * `Required` makes the optional fields compulsory here, so a field that is added to `DemoArticle`
 * fails the type check until it has a value. Title, text and tags are not among them, as they
 * belong to a version.
 */
const article: Required<Omit<DemoArticle, 'ID' | 'versions'>> = {
  zubID: ZUB.city,
  categoryID: 6010,
  meta: {},
  langGroup: 77,
  lang: 'de_DE.utf8.quivora',
  trashUserID: null,
  deletionVotes: {},
  reviewStartDate: dayFromToday(10),
  reviewInterval: 90,
  readTimes: {},
  ignorerIDs: [],
  observerIDs: [],
  type: '',
  templateID: null,
  settings: {
    notify: ['creater', 'individualSelection'],
    recipients: [USER.technician],
    groupRecipients: [GROUP.kitchen],
    rights: { read: right(3), edit: right(2), includeExternals: { read: true, edit: false } },
    reviewRate: 'Quarterly',
    reviewRecipients: { users: [USER.technician], groups: [GROUP.kitchen] },
    notifyCreatorForReview: false,
    versionDeletionDays: 30,
  },
}

/**
 * The pool of files is missing here because it can be made only once there is a demo; `add` puts
 * it in.
 */
const version = {
  title: TITLE,
  text: '<p>Behind the door</p>',
  tags: 'door,brass',
  createrID: USER.manager,
}

/**
 * What `counterOf(2)` gives is spread before the counter fields that are written out, so those win
 * where both name the same one. `customFieldPoolID` is left out here and read from the finished
 * asset.
 */
const asset: Required<Omit<DemoAsset, 'poolID' | 'customFieldPoolID'>> = {
  ID: 60_001,
  zubID: ZUB.city,
  name: TITLE,
  createrID: USER.manager,
  createTime: dayFromToday(-3),
  description: 'Brass',
  supplier: 'Okafor & Co',
  make: 'Dorr',
  model: 'B 17',
  serialNumber: '4-711',
  purchaseDate: '2024-01-02',
  firstUseDate: '2024-02-03',
  warrantyEnd: '2028-01-02',
  endOfLife: '2034-01-02',
  assetTypeID: assetTypeID(ZUB.city, ASSET_TYPE.boiler),
  locationID: PLACE.bar,
  meta: { locExtra: 'Left door' },
  status: ['inRepair'],
  recipient: USER.technician,
  purchaseCost: 99.5,
  recipientGroup: 0,
  ...counterOf(2),
  counterValue: 12,
  counterFactor: 10,
  decimalCount: 2,
  disableShrinkingValues: 1,
  measurementType: 'consumption',
}

/**
 * Guest requests and complaints have no deadline, and their addresses have 0 in the place of the
 * day. `read` still looks them up by the day that `addTask` gave.
 */
export const wholeItems: WholeItem[] = [
  ofTaskFamily('a task', (taskID, dayID) => `/tasks/edit/${taskID}/${dayID}/future`, 'TASK', {
    hasDrafts: true,
    without: ['additionalFields', 'assetID', 'appointment', 'dispatcher'],
  }),
  ofTaskFamily('a repair order', (taskID, dayID) => `/repair/edit/${taskID}/${dayID}/REPAIR`, 'REPAIR', {
    without: [...ofWork, 'additionalFields'],
    categoryID: REPAIR_TYPE.lift,
    passed: { ...content.passed, dataTypeID: DATA_TYPE.lift },
  }),
  ofTaskFamily('a guest request', (taskID) => `/guest/edit/${taskID}/0/GUEST`, 'GUEST', {
    without: [...ofWork, 'additionalFields', 'assetID', 'deadline'],
    categoryID: GUEST_TYPE.cot,
    options: { ...content.options, allowReopen: 'CR' },
  }),
  ofTaskFamily('a complaint', (taskID) => `/tmTool/complaints/edit/${taskID}/0`, 'TOOL1', {
    without: [...ofWork, 'assetID', 'deadline'],
    categoryID: COMPLAINT_TYPE.noise,
    options: { ...content.options, allowReopen: 'CR' },
  }),
  ofTaskFamily('an appointment', (taskID, dayID) => `/calendar/edit/${taskID}/${dayID}/future`, 'CALENDAR', {
    hasDrafts: true,
    without: [
      ...ofWork,
      'additionalFields',
      'assetID',
      'dispatcher',
      'observers',
      'priority',
      'includeInAnalytics',
    ],
    repeat: content.repeat,
    appointment: content.appointment,
    options: { ...DEFAULT_OPTIONS, finishType: 'all', recipientEdit: true },
    passed: {
      reminder: { CREATER: '60', RECIPIENTS: '15', SUBSCRIBER: '5' },
      notificationConfig: content.passed.notificationConfig,
    },
  }),
  ofPost('a news post', 'news', { deactivate: 'time', deactivateTime: 1.5 }),
  ofPost('an idea', 'idea', {}),
  ofPost('a handover', 'handover', { deactivate: 'datetime', deactivateOn: dayFromToday(20) }),
  {
    name: 'an article',
    hasDrafts: true,
    add(demo) {
      const whole = addArticle(demo, article)
      // The article has to be there first, as the version is added to it.
      addVersion(demo, whole, { ...version, poolID: door(demo) })
      function read() {
        // Each save makes a version of its own.
        const { poolID, title, text, tags } = currentOf(whole)
        // The list of versions grows with each save and would differ after any edit, so it is
        // emptied. The words and files of the current version stand in its place, which makes two
        // answers comparable.
        return { ...whole, versions: [], title, text, tags, ...filesIn(demo, poolID) }
      }
      return { address: `/handbooks/edit/${whole.ID}`, read }
    },
  },
  {
    name: 'a moment',
    add(demo) {
      const poolID = door(demo)
      const moment = addMoment(demo, {
        zubID: ZUB.city,
        createrID: USER.manager,
        createTime: dayFromToday(-3),
        text: TITLE,
        poolID,
      })
      // As with posts, `read` gives the object itself, so an answer that is to be kept has to be
      // copied.
      return { address: `/moments/edit/${moment.ID}`, read: () => moment }
    },
  },
  {
    name: 'an asset',
    add(demo) {
      const whole = newAsset({ ...asset, poolID: door(demo) })
      // The asset is put into the demo's list by hand here, where the other kinds have a function
      // of their store that adds them.
      assetsOf(demo).assets.push(whole)
      const { values } = dataTypesOf(demo)
      // The values are stored under the asset's own pool of custom fields, so this has to wait
      // until `newAsset` has given the finished asset.
      values.set(whole.customFieldPoolID, [
        value(FIELD.power, { numberValue: 3 }),
        value(FIELD.safetyTest, { dateValue: '2026-04-05' }),
      ])
      // Fetches the values anew at each call, so a list that an edit puts in the place of this one
      // is seen. The asset's own fields are copied one level deep; lists and objects inside are
      // still shared with the stored asset.
      const read = () => ({ ...whole, values: values.get(whole.customFieldPoolID) })
      return { address: `/assets/edit/${whole.ID}`, read }
    },
  },
]

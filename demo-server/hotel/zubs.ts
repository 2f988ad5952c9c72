import type { WireZub, WireZubGlobals } from '@/core/zubs/records'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { dayFromToday } from '../clock'
import { mark } from '../lang'
import { picturePath } from '../files/pictures'
import { HANDBOOK_CATEGORY } from '../reference/categories'
import { GROUP, GUEST, ZUB } from './ids'

type OwnSettings = Omit<WireZubGlobals, keyof WireZub>

/** A zub as the zub list sends it, with the settings that only members working in it are told. */
export interface DemoZub extends WireZub {
  ID: number
  settings: OwnSettings
}

/** Only what the client has screens for, so that no menu entry leads nowhere. */
const products = [
  ...['home', 'activityStream', 'announcements', 'memberlist', 'automatedTranslation', 'chat'],
  ...['tasks2', 'walkthroughs', 'inspections', 'tmChecklists', 'tmTemplates', 'analytics'],
  ...['repairTool', 'guestRequest', 'glitch', 'taskExport', 'glitchExport'],
  ...['housekeeping', 'qvHistoryTab', 'qvNoCleaningOptions', 'minibar'],
  ...['assets', 'assetManagement', 'ppm'],
  'confluenceArticlesImport',
  ...['dashboard', 'dashboardMobile', 'tmStatDiags', 'reports'],
  ...['news', 'ideas', 'handovers', 'handbook', 'newsTemplates', 'ideaTemplates', 'handoverTemplates'],
  ...['articleTemplates', 'articleReview', 'ideasExport', 'facebookBot', 'moments'],
  ...['calendar2', 'calendarTemplates'],
]

const complaints: TmToolRecord = {
  key: 'complaints',
  name: 'Complaints',
  titleListing: mark('Complaints', 'tmTool'),
  titleDetail: mark('Complaint', 'tmTool'),
  titleCreate: mark('New complaint', 'tmTool'),
  titleEdit: mark('Edit complaint', 'tmTool'),
  baseCtrl: 'tmTool1',
  v2_tasks_type: 'TOOL1',
  productName: 'glitch',
  accessedType: 'glitch',
  notificationItemType: 'tmTool1Event',
  searchType: 'Glitch',
  icon: 'complaintsIcon',
  categoryTreeKey: 'complaintTypes',
  trees: [
    {
      key: 'complaintTypes',
      ID: 1,
      label: mark('Complaint type', 'tmTool'),
      labelPlural: 'Complaint types',
      additionalFields: [{ name: 'compensation', label: 'Compensation', type: 'number', meta: { min: 0 } }],
    },
  ],
  additionalFields: [
    { name: 'guestName', label: 'Guest name', type: 'text' },
    { name: 'compensation', label: 'Compensation', type: 'number', optional: true, meta: { min: 0 } },
  ],
  templates: { form: 'tmToolForm' },
}

const settings = {
  countryCode: 'DE',
  resetPassword: { value: 'enabled' },
  dateformat: {
    key: 'default',
    name: 'DD.MM.YYYY HH:mm',
    example: '29.12.2016 18:09',
    formats: { date: 'DD.MM.YYYY', time: 'HH:mm', datetime: 'DD.MM.YYYY HH:mm', dateonly: 'DD.MM.' },
  },
} satisfies OwnSettings

const shared = {
  type: 'hotel',
  domain: 'quivora.example',
  language: 'en_US.utf8.quivora',
  timezone: 'Europe/Berlin',
  timezoneInfo: { offset_winter: -60, offset_summer: -120 },
  lastChange: 1,
  defaultStreamType: 'Activitystream',
  wording: {
    handover: 'handover',
    handovers: 'handovers',
    user: 'member',
    members: 'members',
    handbook: 'handbook',
    housekeeping: 'housekeeping',
    quivora: 'morvaine',
  },
  products,
  tmTools: [complaints],
  editorOptions: {},
  reactionSettings: { reactTo: ['moments'], reactToComments: ['moments'] },
  checklistTimeLimit: 300,
} satisfies Partial<WireZub>

const city: DemoZub = {
  ...shared,
  ID: ZUB.city,
  name: 'Hotel Lindenkai',
  subDomain: 'lindenkai',
  logo: picturePath('logo', 'Hotel Lindenkai'),
  mainColor: '1f5fbf',
  hasExternalLinkFeature: true,
  externalLinkClickPermission: 'alert-once',
  embeddedVideosAllowed: ['youtube', 'clypp'],
  momentSettings: { shareWording: 'custom', shareWordingText: 'Lindenkai' },
  hasIframePermissionFeature: true,
  iframeEmbedPermission: 'user-confirmation',
  handbookRoot: { ID: HANDBOOK_CATEGORY.cityRoot },
  repairSettings: { numeration: 'continuous' },
  guestSettings: { numeration: 'none' },
  hasRepairDispatcher: true,
  handoverSettings: { allowRecipientMessage: 1, recipientpercentageforwarning: 40 },
  facebookUser: GUEST,
  repairParkingStates: {
    waitingForParts: { type: 'waitingForParts', label: 'Waiting for parts', requiresReason: true },
    roomOccupied: { type: 'roomOccupied', label: 'Room occupied' },
    contractor: { type: 'contractor', label: 'Contractor ordered' },
  },
  settings: {
    ...settings,
    mobilePinExpiration: '5',
    mobilePinGroupSetting: 'onlyGroups',
    mobilePinGroupList: [String(GROUP.nightAudit)],
  },
}

const resort: DemoZub = {
  ...shared,
  ID: ZUB.resort,
  name: 'Silberbucht Resort',
  subDomain: 'silberbucht',
  logo: picturePath('logo', 'Silberbucht Resort'),
  mainColor: '0f766e',
  customCss: 'silberbucht',
  hasExternalLinkFeature: true,
  externalLinkClickPermission: 'always-alert',
  embeddedVideosAllowed: [],
  hasIframePermissionFeature: true,
  iframeEmbedPermission: 'never-allow',
  handbookRoot: { ID: HANDBOOK_CATEGORY.resortRoot },
  repairSettings: { numeration: 'none' },
  guestSettings: { numeration: 'none' },
  settings: { ...settings, mobilePinExpiration: 'false' },
}

/** They began three months ago, when their figures do. */
export const seedZubs = (): DemoZub[] =>
  structuredClone([city, resort]).map((zub) => ({ ...zub, createTime: dayFromToday(-91) }))

export function toZubGlobals({ settings: own, ...zub }: DemoZub): WireZubGlobals {
  const { ID, name, language, lastChange, wording, defaultStreamType } = zub
  const basics = { ID, name, language, lastChange, wording, defaultStreamType, products: zub.products }
  return { ...basics, color: zub.mainColor, image: zub.logo, ...own }
}

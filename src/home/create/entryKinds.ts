/*
 * Works out which kinds of entry the member may create and in which zubs. Each rule pairs a label
 * and an icon type with a function that gives the form's route in one zub, or false. allowCreate
 * runs the fixed rules and those of the tools over the member's zubs, and turns the routes it gets
 * into targets. A kind without a target is left out, so an empty result means that nothing can be
 * created.
 */
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { capitalised } from '@/i18n/capitalised'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import { mayCreate } from '@/shell/items/mayCreate'
import { getTypeName } from '@/shell/items/typeName'

export interface EntryKind {
  label: string
  /** The item type that gives it its icon. */
  itemType: string
  /** The zubs in which the member may create it, each with the route of its form. */
  targets: { zubID: number; name: string; route: string }[]
}

/**
 * A kind before it has been tried on any zub; allowCreate replaces `routeIn` by the targets it
 * yields.
 */
interface KindRule extends Omit<EntryKind, 'targets'> {
  /** False where the member may not create it. */
  routeIn: (zub: ZubRecord) => string | false
}

/**
 * The zub must have the product and the member must be allowed to create the item type there; one
 * without the other is not enough.
 */
const creates = ({ ID, products }: ZubRecord, product: string, type: string) =>
  products.includes(product) && mayCreate(type, ID)

/**
 * For kinds that go by write access to an area instead of by item type.
 */
const writes = ({ ID, products }: ZubRecord, product: string, area: string) =>
  products.includes(product) && rights.hasAccess(ID, area, 'write')

/**
 * A function, so that the labels are translated anew with each call. In each rule `&&` passes on
 * false, or else the route.
 */
const fixedKinds = (): KindRule[] => [
  {
    label: t('Task', 'home'),
    itemType: 'task',
    routeIn: (zub) => creates(zub, 'tasks2', 'TASK') && `/tasks/create/${zub.ID}`,
  },
  {
    label: t('Repair order', 'home'),
    itemType: 'repair',
    routeIn: (zub) => creates(zub, 'repairTool', 'REPAIR') && `/repair/create/${zub.ID}/REPAIR`,
  },
  {
    label: t('Guest Request', 'home'),
    itemType: 'guestRequest',
    routeIn: (zub) => creates(zub, 'guestRequest', 'GUEST') && `/guest/create/${zub.ID}/GUEST`,
  },
  {
    label: t('Moment', 'user'),
    itemType: 'moments',
    routeIn: (zub) => writes(zub, 'moments', 'moment') && `/moments/create/${zub.ID}`,
  },
  {
    label: t('Appointment', 'home'),
    itemType: 'calendarEntry',
    routeIn: (zub) => creates(zub, 'calendar2', 'APPOINTMENT') && `/calendar/createApp/${zub.ID}`,
  },
  {
    label: t('Walk', 'tasks'),
    itemType: 'walk',
    // Walks and inspections share one form, which is told by `type` in the query which of them it
    // is for.
    routeIn: (zub) => creates(zub, 'walkthroughs', 'WALK') && `/walk/create/${zub.ID}?type=WALK`,
  },
  {
    label: t('Inspection', 'tasks'),
    itemType: 'inspection',
    routeIn: (zub) => creates(zub, 'inspections', 'INSPECTION') && `/walk/create/${zub.ID}?type=INSPECTION`,
  },
  {
    label: t('News', 'home'),
    itemType: 'news',
    routeIn: (zub) => writes(zub, 'news', 'news') && `/news/create/${zub.ID}`,
  },
  {
    label: t('Idea', 'home'),
    itemType: 'idea',
    routeIn: (zub) => writes(zub, 'ideas', 'idea') && `/ideas/create/${zub.ID}`,
  },
  {
    label: capitalised(getTypeName('handover')),
    itemType: 'handover',
    routeIn: (zub) => writes(zub, 'handovers', 'handover') && `/handovers/create/${zub.ID}`,
  },
  {
    label: t('Article', 'home'),
    itemType: 'article',
    routeIn: (zub) => writes(zub, 'handbook', 'handbook') && `/handbooks/create/${zub.ID}`,
  },
]

/**
 * The tools come from the zubs' own data, so their number and labels vary. One without an icon of
 * its own is shown by its key.
 */
const toolKinds = (): KindRule[] =>
  Object.values(zubs.getTmTools()).map(({ key, titleDetail, icon }) => ({
    label: tKey(titleDetail, 'tmTool'),
    itemType: icon ?? key,
    routeIn({ ID }) {
      // Looked up again for the zub at hand, because the task type that decides on the right is
      // read from that zub's tool. A zub without the tool gives no target.
      const tool = zubs.getTmToolByKey(key, ID)
      if (!tool || !mayCreate(tool.v2_tasks_type, ID)) return false
      return path`/tmTool/${key}/create/${ID}?type=${tool.v2_tasks_type}`
    },
  }))

/** What the member may create, in any of their zubs or in the one named. Reactive. */
export function allowCreate(zubID?: number): EntryKind[] {
  // Without an ID all the member's zubs are candidates. An ID that is not among them leaves no
  // candidate, and so no kind.
  const candidates = user.getSortedZubs().filter(({ ID }) => zubID === undefined || ID === zubID)
  return [...fixedKinds(), ...toolKinds()]
    .map(({ routeIn, ...kind }) => ({
      ...kind,
      targets: candidates.flatMap((zub) => {
        // The empty list vanishes in flatMap: with two zubs and the right in one of them,
        // `targets` has one entry.
        const route = routeIn(zub)
        return route ? { zubID: zub.ID, name: zub.name, route } : []
      }),
    }))
    .filter(({ targets }) => targets.length > 0)
}

import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { capitalised } from '@/i18n/capitalised'
import { t, tKey } from '@/i18n/lang'
import { path } from '@/lib/path'
import { getTypeName } from '@/shell/items/typeName'

export interface EntryKind {
  label: string
  /** The item type that gives it its icon. */
  itemType: string
  /** The zubs in which the member may create it, each with the route of its form. */
  targets: { zubID: number; name: string; route: string }[]
}

interface KindRule extends Omit<EntryKind, 'targets'> {
  /** False where the member may not create it. */
  routeIn: (zub: ZubRecord) => string | false
}

const CREATE = ['createSelf', 'createOther']

const allows = ({ ID, products }: ZubRecord, product: string, area: string, actions: string[]) =>
  products.includes(product) && actions.some((action) => rights.hasAccess(ID, area, action))

const fixedKinds = (): KindRule[] => [
  {
    label: t('Task', 'home'),
    itemType: 'task',
    routeIn: (zub) => allows(zub, 'tasks2', 'tasks', CREATE) && `/tasks/create/${zub.ID}`,
  },
  {
    label: t('Repair order', 'home'),
    itemType: 'repair',
    routeIn: (zub) => allows(zub, 'repairTool', 'repair', CREATE) && `/repair/create/${zub.ID}/REPAIR`,
  },
  {
    label: t('Guest Request', 'home'),
    itemType: 'guestRequest',
    routeIn: (zub) => allows(zub, 'guestRequest', 'guest', CREATE) && `/guest/create/${zub.ID}/GUEST`,
  },
  {
    label: t('Moment', 'user'),
    itemType: 'moments',
    routeIn: (zub) => allows(zub, 'moments', 'moment', ['write']) && `/moments/create/${zub.ID}`,
  },
  {
    label: t('Appointment', 'home'),
    itemType: 'calendarEntry',
    routeIn: (zub) => allows(zub, 'calendar2', 'calendar', CREATE) && `/calendar/createApp/${zub.ID}`,
  },
  {
    label: t('Walk', 'tasks'),
    itemType: 'walk',
    routeIn: (zub) =>
      allows(zub, 'walkthroughs', 'walkthrough', ['write']) && `/walk/create/${zub.ID}?type=WALK`,
  },
  {
    label: t('Inspection', 'tasks'),
    itemType: 'inspection',
    routeIn: (zub) =>
      allows(zub, 'inspections', 'inspection', ['write']) && `/walk/create/${zub.ID}?type=INSPECTION`,
  },
  {
    label: t('News', 'home'),
    itemType: 'news',
    routeIn: (zub) => allows(zub, 'news', 'news', ['write']) && `/news/create/${zub.ID}`,
  },
  {
    label: t('Idea', 'home'),
    itemType: 'idea',
    routeIn: (zub) => allows(zub, 'ideas', 'idea', ['write']) && `/ideas/create/${zub.ID}`,
  },
  {
    label: capitalised(getTypeName('handover')),
    itemType: 'handover',
    routeIn: (zub) => allows(zub, 'handovers', 'handover', ['write']) && `/handovers/create/${zub.ID}`,
  },
  {
    label: t('Article', 'home'),
    itemType: 'article',
    routeIn: (zub) => allows(zub, 'handbook', 'handbook', ['write']) && `/handbooks/create/${zub.ID}`,
  },
]

const toolKinds = (): KindRule[] =>
  Object.values(zubs.getTmTools()).map(({ key, titleDetail, icon }) => ({
    label: tKey(titleDetail, 'tmTool'),
    itemType: icon ?? key,
    routeIn({ ID }) {
      const tool = zubs.getTmToolByKey(key, ID)
      if (!tool || (tool.accessedType && !rights.hasAccess(ID, tool.accessedType, 'write'))) return false
      return path`/tmTool/${key}/create/${ID}?type=${tool.v2_tasks_type}`
    },
  }))

/** What the member may create, in any of their zubs or in the one named. Reactive. */
export function allowCreate(zubID?: number): EntryKind[] {
  const candidates = user.getSortedZubs().filter(({ ID }) => zubID === undefined || ID === zubID)
  return [...fixedKinds(), ...toolKinds()]
    .map(({ routeIn, ...kind }) => ({
      ...kind,
      targets: candidates.flatMap((zub) => {
        const route = routeIn(zub)
        return route ? { zubID: zub.ID, name: zub.name, route } : []
      }),
    }))
    .filter(({ targets }) => targets.length > 0)
}

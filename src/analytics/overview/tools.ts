import { FolderOpen, type IconNode } from 'lucide'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { getIconChar } from '@/shell/items/iconChar'
import { iconOfGlyph } from '@/ui/icons/glyphs'

/** A part of the app whose figures the analytics screen shows. */
export interface AnalyticsTool {
  ID: string
  title: string
  icon: IconNode
  /** How the address names it, where it is not the ID. */
  type?: string
  /** The type under which the server counts its items, if it has any. */
  itemType?: string
  /** What its charts count: "REPAIR", "GUEST" or the key of a task tool. */
  chartType?: string
}

const MODULES: Record<string, { title: () => string } & Omit<AnalyticsTool, 'ID' | 'title' | 'icon'>> = {
  tasks2: { title: () => t('Tasks', 'tasks'), type: 'tasks', itemType: 'TASKS' },
  repairTool: {
    title: () => t('Repairs', 'repairs'),
    type: 'repair',
    itemType: 'REPAIR',
    chartType: 'REPAIR',
  },
  guestRequest: {
    title: () => t('Guest requests', 'guestRequests'),
    type: 'guest',
    itemType: 'GUEST',
    chartType: 'GUEST',
  },
  housekeeping: { title: () => t('Housekeeping', 'housekeeping'), type: 'housekeeping' },
}

/** The task tools that analytics knows. */
const TASK_TOOLS = ['complaints']

/** Not a part of the app, but it stands beside them: what was made of their figures. */
export const REPORTS = 'reports'

/** In the order of the menu, then the task tools, the members and the reports. */
export const analyticsTools = (): AnalyticsTool[] => [
  ...user.getModules().flatMap((ID) => {
    const module = MODULES[ID]
    return module ? { ...module, ID, title: module.title(), icon: iconOfGlyph(getIconChar(ID)) } : []
  }),
  ...Object.values(zubs.getTmTools())
    .filter(({ key }) => TASK_TOOLS.includes(key))
    .map(({ key, name, icon, v2_tasks_type }) => ({
      ID: key,
      title: tKey(name, 'tmTool'),
      icon: iconOfGlyph(getIconChar(icon ?? key)),
      type: v2_tasks_type,
      itemType: v2_tasks_type,
      chartType: key,
    })),
  { ID: 'member', title: t('Users', 'statistics'), icon: iconOfGlyph(getIconChar('member')) },
  { ID: REPORTS, title: t('Reports', 'statistic'), icon: FolderOpen },
]

/** The one that an address names by its type or ID, else the first. */
export const findTool = (tools: readonly AnalyticsTool[], name = ''): AnalyticsTool | undefined =>
  tools.find(({ type }) => type === name) ?? tools.find(({ ID }) => ID === name) ?? tools[0]

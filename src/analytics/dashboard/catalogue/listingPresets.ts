/*
 * Turns two fixed tables into the list entries that a member can put on a board. The first table
 * is keyed by session module and gives ready list types; the second is repeated for each task
 * tool, whose `accessedType` becomes the list type. Texts stay keys in the tables and are
 * translated on each call. What `findListSource` does not know is dropped last, from both halves
 * alike.
 */
import { user } from '@/core/session/user'
import type { ModuleKey } from '@/core/session/memberZubs'
import { zubWord } from '@/core/zubs/wording'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { mark, tKey } from '@/i18n/lang'
import { findListSource } from '../modules/list/listSources'

export interface ListingPreset {
  display: string
  /** The list type, as boards store it. */
  type: string
  /**
   * Stored by `newModuleOf` as `titleType`. Together with `type` it must be unique, since
   * `moduleTitle` takes the first entry that matches both.
   */
  fixedType: string
  /**
   * Spread first into the stored config, so `newModuleOf` overrides keys such as `type`, `title`
   * or `filter` given here.
   */
  config: Record<string, unknown>
  columns: string[]
}

/**
 * `type` stands once per module in `rows`, or comes from the tool, so a row leaves it out.
 */
type Row = Omit<ListingPreset, 'type'>

const newestPost = { fixedType: 'newest', config: { sort: 'createTimeDesc' } }
const newest = {
  fixedType: 'newest',
  config: { showDone: 1, sort: 'createTimeDesc' },
  columns: ['location', 'category', 'state'],
}
const recent = {
  fixedType: 'recent',
  config: { state: 'done', sort: 'newestState' },
  columns: ['location', 'category', 'doneDays'],
}
const tasks = { columns: ['title', 'recipients', 'state'] }

const rows: Partial<Record<ModuleKey, [type: string, rows: Row[]]>> = {
  handovers: [
    'handover',
    [
      {
        ...newestPost,
        display: mark('Newest %handovers', 'dashboard'),
        columns: ['title', 'comments', 'date'],
      },
    ],
  ],
  news: [
    'news',
    [{ ...newestPost, display: mark('Newest news', 'dashboard'), columns: ['title', 'comments', 'date'] }],
  ],
  ideas: [
    'idea',
    [
      {
        ...newestPost,
        display: mark('Newest ideas', 'dashboard'),
        columns: ['title', 'comments', 'date', 'ideaState'],
      },
    ],
  ],
  tasks2: [
    'tasks',
    [
      {
        ...tasks,
        display: mark('Todays tasks', 'dashboard'),
        fixedType: 'todays',
        config: { dateRange: 'today', showDone: 1, showExpired: false, tmType: 'TASK' },
      },
      {
        ...tasks,
        display: mark('Overdue tasks', 'dashboard'),
        fixedType: 'overdue',
        config: {
          dateRange: 'custom',
          customDateRange: { from: '-180', to: 'now' },
          showExpired: true,
          tmType: 'TASK',
        },
      },
    ],
  ],
  repairTool: [
    'repair',
    [
      { ...newest, display: mark('Newest repair orders', 'dashboard') },
      { ...recent, display: mark('Recently completed repairs', 'dashboard') },
    ],
  ],
  guestRequest: [
    'guest',
    [
      { ...newest, display: mark('Newest guest requests', 'dashboard') },
      { ...recent, display: mark('Recently completed guest requests', 'dashboard') },
    ],
  ],
}

const toolRows: Row[] = [
  { ...newest, display: mark('Newest %type', 'dashboard') },
  { ...recent, display: mark('Recently completed %type', 'dashboard') },
]

/** The lists of the member's modules, then those of the zub's task tools. Only lists that the app has are offered. */
export function listingPresets(): ListingPreset[] {
  // Without a zub, `products` is empty and both modules in `needsZub` fall away.
  const { ID, products = [] } = zubGlobals.zub ?? {}
  // For these two the member's module is not enough: with `products` of `['repairTool']`, the
  // guest request lists are left out.
  const needsZub = ['repairTool', 'guestRequest']
  const modules = user
    .getModules()
    .filter((module) => !needsZub.includes(module) || products.includes(module))
    .flatMap((module): ListingPreset[] => {
      // A module without a row yields an empty list, so `flatMap` adds nothing for it.
      const [type, presets] = rows[module] ?? ['', []]
      return presets.map((preset) => ({
        ...preset,
        type,
        display: tKey(preset.display, 'dashboard', { '%handovers': zubWord('handovers') }),
      }))
    })
  // Two entries per tool. The tool's name is translated by itself before it replaces `%type`.
  const tools = Object.values(zubs.getTmTools(ID)).flatMap(({ accessedType, titleListing }) =>
    toolRows.map((preset) => ({
      ...preset,
      type: accessedType,
      display: tKey(preset.display, 'dashboard', { '%type': tKey(titleListing, 'tmTool') }),
    })),
  )
  return [...modules, ...tools].filter(({ type }) => findListSource(type))
}

/*
 * Derives the task statistics for repairs, guest requests and task tools from one table. A row
 * holds the stored settings once and a text for each of the three uses; `presetsOf` and
 * `toolPresets` add the `tmType` and choose the text. The results feed the catalogue and are also
 * what `moduleTitle` compares a stored module with, so a change to `type` or to a telling option
 * here also changes which title stored modules get.
 */
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { mark, tKey } from '@/i18n/lang'

/** A statistic as a board stores it. */
interface StoredStatistic {
  /** The statistic module. */
  type: string
  options: Record<string, unknown>
  /**
   * Left undefined where a row does not set it; `newModuleOf` then stores false.
   */
  autoHeight?: boolean
}

export interface StatisticPreset extends StoredStatistic {
  display: string
}

interface Row extends StoredStatistic {
  repairs: string
  guest: string
  /** "%type" stands for the tool's items, or with `ofOne` for one of them. */
  tool: string
  /**
   * Set where the text needs the singular: `% %type completion after hours` becomes "% Complaint
   * completion after hours", from `titleDetail` and not `titleListing`.
   */
  ofOne?: true
  /** The same for each further tree of a tool. */
  byTree?: string
}

const month = { range: '30' }
/**
 * The second range is the one to compare with. Counted from 6 March 2024, `-60_-30` runs from 6
 * January to 5 February.
 */
const months = { range: '-30_0', rangeCompare: '-60_-30' }
const withDone = { includeDoneInTimespan: true }
const bars = { diagramType: 'bar', showLabels: true }
const topFive = { ...months, ...bars, maxEntries: 5, hideOverview: true }

/**
 * Order matters where rows share a `type`. `moduleTitle` first compares all telling options, then
 * only the subject, and takes the first hit: a stored `create-done-statistic-module` for repairs
 * with `groupBy: 'week'` matches neither row exactly and gets the title of the earlier one,
 * "Repairs".
 */
const rows: Row[] = [
  {
    type: 'tm-states-statistic-module',
    options: {},
    repairs: mark('Status repairs', 'dashboard'),
    guest: mark('Status guest requests', 'dashboard'),
    tool: mark('Status %type', 'dashboard'),
  },
  {
    type: 'create-done-statistic-module',
    options: { ...withDone, ...month },
    repairs: mark('Repairs', 'dashboard'),
    guest: mark('Guest requests', 'dashboard'),
    tool: '%type',
  },
  {
    type: 'create-done-statistic-module',
    options: { ...withDone, ...month, groupBy: 'auto' },
    repairs: mark('Created/Done repairs over time', 'dashboard'),
    guest: mark('Created/Done guest requests over time', 'dashboard'),
    tool: mark('Created/Done %type over time', 'dashboard'),
  },
  {
    type: 'type-count-statistic-module',
    options: { type: 'location', ...month, ...bars },
    repairs: mark('Count of repairs by location', 'dashboard'),
    guest: mark('Count of guest requests by location', 'dashboard'),
    tool: mark('Count of %type by location', 'dashboard'),
  },
  {
    type: 'type-count-statistic-module',
    options: { type: 'type', ...month, ...bars },
    repairs: mark('Count of repairs by type', 'dashboard'),
    guest: mark('Count of guest requests by type', 'dashboard'),
    tool: mark('Count of %type by type', 'dashboard'),
    byTree: mark('Count of %type by %treeType', 'dashboard'),
  },
  {
    type: 'priority-count-statistic-module',
    options: { ...withDone, ...month },
    repairs: mark('Repairs by priority', 'dashboard'),
    guest: mark('Guest requests by priority', 'dashboard'),
    tool: mark('%type by priority', 'dashboard'),
  },
  {
    type: 'done-time-statistic-module',
    options: { ...withDone, ...month },
    repairs: mark('% repair completion after hours', 'dashboard'),
    guest: mark('% guest request completion after hours', 'dashboard'),
    tool: mark('% %type completion after hours', 'dashboard'),
    ofOne: true,
  },
  {
    type: 'create-hours-statistic-module',
    options: { ...withDone, ...month },
    repairs: mark('Created and done repairs by hour of the day', 'dashboard'),
    guest: mark('Created and done guest requests by hour of the day', 'dashboard'),
    tool: mark('Created and done %type by hour of the day', 'dashboard'),
  },
  {
    type: 'compare_create-done-statistic-module',
    options: { ...withDone, ...months },
    autoHeight: true,
    repairs: mark('Comparison created/done repairs', 'dashboard'),
    guest: mark('Comparison created/done guest requests', 'dashboard'),
    tool: mark('Comparison created/done %type', 'dashboard'),
  },
  {
    type: 'compare_priority-count-statistic-module',
    options: { ...withDone, ...months, hideTimeTable: true },
    autoHeight: true,
    repairs: mark('Comparison of repairs by priority', 'dashboard'),
    guest: mark('Comparison of guest requests by priority', 'dashboard'),
    tool: mark('Comparison of %type by priority', 'dashboard'),
  },
  {
    type: 'compare_type-count-statistic-module',
    options: { type: 'location', ...topFive },
    autoHeight: true,
    repairs: mark('Comparison of the top 5 repair locations', 'dashboard'),
    guest: mark('Comparison of the top 5 guest request locations', 'dashboard'),
    tool: mark('Comparison of the top 5 %type locations', 'dashboard'),
    ofOne: true,
  },
  {
    type: 'compare_type-count-statistic-module',
    options: { type: 'type', ...topFive },
    autoHeight: true,
    repairs: mark('Comparison of the top 5 repair types', 'dashboard'),
    guest: mark('Comparison of the top 5 guest request types', 'dashboard'),
    tool: mark('Comparison of the top 5 %type types', 'dashboard'),
    ofOne: true,
    byTree: mark('Comparison of the top 5 %type by %treeType', 'dashboard'),
  },
]

/**
 * Spreading `options` makes a new object for each preset, so adding `tmType` leaves the shared row
 * as it is.
 */
export const presetsOf = (tmType: 'REPAIR' | 'GUEST'): StatisticPreset[] =>
  rows.map(({ type, options, autoHeight, repairs, guest }) => ({
    type,
    options: { ...options, tmType },
    autoHeight,
    display: tKey(tmType === 'REPAIR' ? repairs : guest, 'dashboard'),
  }))

/** The same statistics of a task tool, and those that count by its further trees. */
export function toolPresets(tool: TmToolRecord): StatisticPreset[] {
  // The category tree is taken out, so that only the others get entries of their own. With trees
  // `types` and `causes` and `types` as the category tree, `causes` remains. A tool without trees
  // gives an empty list.
  const furtherTrees = (tool.trees ?? []).filter(({ key }) => key !== tool.categoryTreeKey)
  // `map` returns an array of no fixed length, hence the `?? ''` where the two names are used.
  const [one, many] = [tool.titleDetail, tool.titleListing].map((title) => tKey(title, 'tmTool'))

  return rows.flatMap(({ type, options, autoHeight, tool: text, ofOne, byTree }) => {
    // Shared by the row's own entry and its tree variants, which replace only `options.type` and
    // the text.
    const stored = { type, autoHeight, options: { ...options, tmType: tool.key } }
    const display = tKey(text, 'dashboard', { '%type': (ofOne ? one : many) ?? '' })
    // Empty unless the row has `byTree`. For the tree `causes`, `type: 'type'` becomes `type:
    // 'causes'`, and the label "cause" gives "Count of Complaints by cause". A tree without a
    // label is named by its key. These texts take the plural even if the row is `ofOne`.
    const ofTrees = (byTree ? furtherTrees : []).map(({ key, label = key }) => ({
      ...stored,
      options: { ...stored.options, type: key },
      display: tKey(byTree ?? '', 'dashboard', {
        '%type': many ?? '',
        '%treeType': tKey(label, 'tmTool'),
      }),
    }))
    // Variants follow directly after the row they come from, which keeps related statistics
    // together in the catalogue.
    return [{ ...stored, display }, ...ofTrees]
  })
}

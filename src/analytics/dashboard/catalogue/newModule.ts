import type { BoardType, NewModule } from '../board/boardApi'
import type { DashboardModuleOption, ModuleCategory } from './moduleOptions'

/**
 * The column in which a new statistic is placed on a board of three columns. One that is not listed goes into the last.
 */
const STATISTIC_COLUMNS: Partial<Record<string, number>> = {
  'create-done-statistic-module': 0,
  'type-count-statistic-module': 1,
  'done-time-statistic-module': 1,
  'create-hours-statistic-module': 1,
  'housekeeping-work-time-statistic-module': 1,
  'compare_create-done-statistic-module': 1,
  'compare_priority-count-statistic-module': 1,
  'compare_type-count-statistic-module': 1,
}

const CATEGORY_COLUMNS: Record<ModuleCategory, number> = { utils: 0, listings: 1, statistics: 2 }

function statisticColumn(type: string, options: Record<string, unknown>): number {
  if (type === 'create-done-statistic-module' && options.groupBy) return 1
  return STATISTIC_COLUMNS[type] ?? 2
}

/** What the board sends to create the module of a catalogue entry. A category that was asked for decides its column. */
export function newModuleOf(
  option: DashboardModuleOption,
  boardType: BoardType,
  category?: ModuleCategory,
): NewModule {
  const wanted = category && CATEGORY_COLUMNS[category]
  switch (option.type) {
    case 'memorized':
    case 'favored':
      return {
        title: '',
        settings: { moduleType: 'memorized', config: { type: option.type, height: 276 }, columnOptions: [] },
        insertColumnIndex: wanted ?? 0,
      }
    case 'currentAppointments':
      return {
        title: '',
        settings: { moduleType: option.type, config: { calendars: [] }, columnOptions: [] },
        insertColumnIndex: wanted ?? 2,
      }
    case 'list': {
      const { type, fixedType, config, columns } = option.listing
      return {
        title: '',
        settings: {
          moduleType: 'list',
          config: { ...config, type, title: '', filter: 'my', autoHeight: true, titleType: fixedType },
          columnOptions: columns.map((column) => [column]),
        },
        insertColumnIndex: wanted ?? 1,
      }
    }
    case 'statistics': {
      const { type, options, autoHeight = false } = option.statistic
      return {
        title: '',
        settings: { moduleType: 'statistics', config: { type, options, autoHeight }, columnOptions: [] },
        insertColumnIndex: boardType === 'mobileAppBoard' ? 0 : (wanted ?? statisticColumn(type, options)),
      }
    }
  }
}

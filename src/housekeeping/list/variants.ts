/*
 * Holds what differs between the lists of housekeeping and of preventive maintenance, so that the
 * list's controller and filter can treat both alike. Each variant brings its way to read work, to
 * form and name sections, to sort and to filter. Titles and sort labels come from functions, so
 * they are translated when asked for and not when the module loads.
 */
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { user } from '@/core/session/user'
import { t, tKey } from '@/i18n/lang'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { primaryTaskOf } from '../works/workFacts'
import type { WorkGroupRecord } from '../works/workRecords'
import type { SectionRule } from './sections'
import { getAllocatedWork, getMyPpmWork, type WorkListQuery } from './workListApi'

/**
 * `sorts` should give at least one entry, since the controller falls back to an empty sort key
 * without one.
 */
export interface ListVariant {
  read: (query: WorkListQuery) => UpdatingPromise<WorkGroupRecord[]>
  section: SectionRule
  /** The first is the default. */
  sorts: () => { value: string; label: string }[]
  /** The statuses to filter by, by routine type. Other types have `USUAL_STATUSES`. */
  statuses: Partial<Record<string, WorkStatus[]>>
  /** Work of nobody has to be claimed; else starting it takes it. */
  hasClaims: boolean
}

/**
 * Used by the status filter for each routine type that a variant's `statuses` doesn't list.
 */
export const USUAL_STATUSES: WorkStatus[] = ['open', 'in_progress', 'done']

const CLEANING_STATUSES: ListVariant['statuses'] = {
  housekeeping: ['waiting', 'delay', 'open', 'in_progress', 'inspection_pending', 'rework', 'failed', 'done'],
  inspection: ['waiting', 'open', 'in_progress', 'done'],
}

/**
 * Cleaning and inspection have fixed names, whatever their routines are called. Other work takes
 * the routine's name from the set-up, then its own `workTypeText`, then "".
 */
function routineNameOf(work: WorkGroupRecord): string {
  const { routineType, routineID, workTypeText } = work
  if (routineType === 'housekeeping') return t('Cleaning', 'housekeeping')
  if (routineType === 'inspection') return t('Inspection', 'housekeeping')
  const routine = qvFinishSetup.routineOf(work, routineID)
  return tKey(routine?.name ?? workTypeText ?? '', 'housekeeping')
}

/**
 * Work without a primary task gives "", so in the ppm list a member's work of that kind in one zub
 * shares a section.
 */
const taskNameOf = (work: WorkGroupRecord) => primaryTaskOf(work)?.name ?? ''

export const LIST_VARIANTS: Record<BasicSettingsType, ListVariant> = {
  housekeeping: {
    read: getAllocatedWork,
    section: {
      subjectOf: ({ routineType }) => routineType,
      // Any member's ID other than 0 reads as "mine" here; `getAllocatedWork` asks with the
      // current member's ID.
      titleOf: (work) =>
        `${routineNameOf(work)} ${work.userID ? t('(mine)', 'housekeeping') : t('(all)', 'housekeeping')}`,
    },
    sorts: () => [
      { value: 'priority', label: t('By priority', 'housekeeping') },
      { value: 'workName', label: t('By room', 'housekeeping') },
    ],
    statuses: CLEANING_STATUSES,
    hasClaims: false,
  },
  ppm: {
    read: getMyPpmWork,
    section: {
      subjectOf: taskNameOf,
      // Compares with the current member, unlike the title above, so work of another member reads
      // "(All)" just as that of nobody does.
      titleOf: (work) =>
        `${taskNameOf(work)} ${work.userID === user.get().ID ? t('(Mine)', 'housekeeping') : t('(All)', 'housekeeping')}`,
    },
    // The only order on offer. `getMyPpmWork` doesn't send it to the server.
    sorts: () => [{ value: 'settingGroup', label: t('My work', 'housekeeping') }],
    statuses: { ...CLEANING_STATUSES, ppm: ['open', 'in_progress', 'paused', 'done'] },
    hasClaims: true,
  },
}

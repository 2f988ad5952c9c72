/*
 * Defines the views of the overview and the rules that depend on the view. The menu of a variant
 * also decides which views the address may ask for, so a view that is not offered cannot be opened
 * through `overviewType`. The small predicates at the end tell other code what a view lists and
 * which controls fit it.
 */
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { t } from '@/i18n/lang'

/** "workAmount" is reached by its address only. */
export type OverviewType =
  | 'compact'
  | 'sections'
  | 'user'
  | 'task'
  | 'room'
  | 'timeline'
  | 'activity'
  | 'schedulingCalendar'
  | 'workAmount'

/** In menu order. */
export function overviewTypesOf(variant: BasicSettingsType): { value: OverviewType; label: string }[] {
  const isPpm = variant === 'ppm'
  // A label of `false` takes the view out of the menu, which leaves "task" and
  // "schedulingCalendar" to maintenance.
  const types: { value: OverviewType; label: string | false }[] = [
    { value: 'compact', label: t('Rooms compact', 'housekeeping') },
    { value: 'sections', label: t('Rooms by section', 'housekeeping') },
    { value: 'user', label: isPpm ? t('Work by users', 'housekeeping') : t('Work by user', 'housekeeping') },
    { value: 'task', label: isPpm && t('Work by task', 'housekeeping') },
    { value: 'room', label: t('Work by room', 'housekeeping') },
    { value: 'timeline', label: t('Completion on timeline', 'housekeeping') },
    { value: 'activity', label: t('Activity', 'housekeeping') },
    { value: 'schedulingCalendar', label: isPpm && t('PPM Calendar', 'ppm') },
  ]
  return types.flatMap(({ value, label }) => (label ? { value, label } : []))
}

/**
 * `taskAmountOverviewID` goes before `overviewType`, so a switch to another view has to remove it.
 * A view outside the variant's menu falls back to "user": "task" does so in housekeeping, and
 * "workAmount" in both variants.
 */
export function overviewTypeIn(params: Record<string, string>, variant: BasicSettingsType): OverviewType {
  if (params.taskAmountOverviewID) return 'workAmount'
  return overviewTypesOf(variant).find(({ value }) => value === params.overviewType)?.value ?? 'user'
}

/**
 * "room" is not among them: its entries carry works, so the work status can filter there.
 */
export const showsUnits = (type: OverviewType): boolean => type === 'compact' || type === 'sections'

/** The others are read from their first line on. */
export const hasSummary = (type: OverviewType): boolean =>
  type !== 'schedulingCalendar' && type !== 'activity'

export const isFilterable = (type: OverviewType): boolean => type !== 'timeline' && type !== 'workAmount'

/*
 * Reads two counting rules from the setup of a zub. Without a setup showUnassignedInOverview is
 * undefined, so work of nobody counts as unassigned.
 */
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import { isInspecting } from '@/common/housekeeping/setup/setupState'
import type { StatisticRules } from './statusStats'

/** The rules by which a zub has its work counted. */
export function ownRules(
  owner: SetupOwner,
): Pick<StatisticRules, 'isInspectionEnabled' | 'showUnassignedInOverview'> {
  const setup = qvFinishSetup.stateOf(owner)
  return {
    isInspectionEnabled: isInspecting(setup),
    showUnassignedInOverview: setup?.settings.basicSettings.showUnassignedInOverview,
  }
}

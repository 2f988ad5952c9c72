/*
 * Works out what a recipient picker has to say about its selection: who is absent, whom to propose
 * instead, and how many outside members a group brings in. Nothing is kept here, so an answer
 * reflects what the absence and zub services hold at the time of the call.
 */
import { getDateText } from '@/core/dates/dateTexts'
import { absenceInfo } from '@/core/reference/absenceInfo'
import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { getGroupName } from '@/shell/groups/groups'
import { getIsExternal } from '@/shell/members/outsideMembers'
import type { StandInProposal } from '@/shell/recipients/standInProposal'
import type { SearchResult } from '../frame/picker'
import { memberName } from './recipientLook'
import { groupResult, memberResult } from './recipientRef'

export interface SubstituteProposal extends StandInProposal {
  /**
   * A picker result like those in `listTobeAdd`, not a number.
   */
  userID: SearchResult
  listTobeAdd: SearchResult[]
}

/** Empty for a member who is not absent. */
export function getInfo(userID: number): string {
  const absence = absenceInfo.isAbsent(userID)
  if (!absence) return ''
  return t('%user_name: Absent from %from_date to %to_date', 'user', {
    '%user_name': memberName(userID),
    '%from_date': getDateText(absence.startTime),
    '%to_date': getDateText(absence.endTime),
  })
}

/** For an absent member who has named substitutes. */
export function proposalFor(userID: number): SubstituteProposal | undefined {
  // Other types must go before the mapping, which takes whatever is not a group for a member. Name
  // and result stay paired, so the text names the substitutes in the order in which they would be
  // added.
  const standIns = absenceInfo
    .getStandInList(userID)
    .filter(({ type }) => ['group', 'projectUser'].includes(type))
    .map(({ type, standInID }) =>
      type === 'group'
        ? { name: getGroupName(standInID), result: groupResult(standInID) }
        : { name: memberName(standInID), result: memberResult(standInID) },
    )
  // Also reached when there were substitutes, but none of a type that can be picked.
  if (!standIns.length) return undefined
  return {
    userID: memberResult(userID),
    absentInformation: absenceInfo.getAbsenceUserInfo(
      userID,
      memberName(userID),
      standIns.map(({ name }) => name),
    ),
    listTobeAdd: standIns.map(({ result }) => result),
  }
}

/** The group's outside members; none when a criterion keeps them all out anyway. */
export function countExternalIn(group: GroupRecord, exclusionCriteria: readonly string[]): number {
  // One outside member and a count of 1 for an excluded state give 0, without a look at the
  // members themselves.
  if (exclusionCriteria.some((state) => group.userStatesCount[state] === group.externalUserCount)) return 0
  return zubs.getGroup2Users(group.ID).filter((userID) => getIsExternal(userID)).length
}

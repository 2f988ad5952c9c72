/*
 * Turns the edited profile into the body of a save or registration request. toPayload trims names,
 * writes dates as fixed texts and reduces groups to their IDs, while absenceFields does the
 * absence. Which fields are sent depends on whether the profile has a userID and on what the
 * editor may see or change.
 */
import { isGroupRecord } from '@/common/pickers/recipients/recipientRef'
import { getDateText } from '@/core/dates/dateTexts'
import { connectionChanges, type ChosenGroups } from './connections'
import type { Profile } from './profile'

const dayText = (day: number | null) => getDateText(day, { format: 'fixed' })

function absenceFields({ startTime, endTime, standIn }: Profile['absence']) {
  // People and groups share one list, so a prefix tells them apart: a person with ID 7 becomes
  // projectUser_7, a group with ID 7 becomes group_7. Groups whose isPublic is 2 are left out.
  const standInList = standIn.flatMap((record) => {
    if (!isGroupRecord(record)) return `projectUser_${record.ID}`
    return record.isPublic === 2 ? [] : `group_${record.ID}`
  })
  return {
    absenceStart: dayText(startTime),
    absenceEnd: dayText(endTime),
    standInList: startTime && endTime ? standInList : [],
  }
}

/**
 * A userID marks an existing member, who gets absence and logout fields; without one the two
 * passwords are sent instead. The stored choices are what connectionChanges compares with or
 * builds on for each connection.
 */
export function toPayload(
  profile: Profile,
  { isAdmin, isEmailHidden }: { isAdmin: boolean; isEmailHidden: boolean },
  stored: ChosenGroups = {},
) {
  const { userID, gender, chosenGender, position, department, telefon, personnelNumber, connections } =
    profile
  const { hideEmail, titlePrefix, titleSuffix, hideTitles, forceDateForTimeago, startingPage } = profile
  return {
    userID,
    gender,
    chosenGender,
    position,
    department,
    telefon,
    personnelNumber,
    hideEmail,
    forceDateForTimeago,
    startingPage,
    givenName: profile.givenName.trim(),
    surName: profile.surName.trim(),
    language: profile.locale,
    birthDate: dayText(profile.birthDate),
    startDate: dayText(profile.startDate),
    // The word by which the server knows to keep an address that the sender was not shown.
    email: isEmailHidden ? 'N/A' : profile.email,
    showUserImage: Object.fromEntries(profile.zubs.map(({ ID, showImage }) => [ID, showImage])),
    groups: profile.groups.map(({ ID }) => ID),
    userinfo: [],
    ...(profile.addTitle ? { titlePrefix, titleSuffix, hideTitles } : { hideTitles: false }),
    connect: connections.length
      ? Object.fromEntries(connections.map((entry) => [entry.zubID, connectionChanges(entry, stored)]))
      : undefined,
    isExternal: isAdmin ? profile.isExternal : undefined,
    ...(userID
      ? { ...absenceFields(profile.absence), autoLogout: profile.autoLogout }
      : { pwd1: profile.pwd1, pwd2: profile.pwd2 }),
  }
}

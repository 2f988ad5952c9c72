/*
 * Decides which profile fields block a save and returns a translated message for each one.
 * checkProfile judges the whole form and hands the absence dates to checkAbsence; a field without
 * a fault holds undefined, so a profile is valid when no value is set. Nothing is changed or
 * stored here.
 */
import { isGender } from '@/common/profile/gender'
import { t } from '@/i18n/lang'
import { getToday } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { emailIsValid } from '@/lib/emailIsValid'
import type { Profile } from './profile'

export type ProfileErrors = Partial<ReturnType<typeof checkProfile>>

/**
 * Both dates empty means no absence. With only one set, the missing one is named, and the two are
 * compared last, when both are known.
 */
export function checkAbsence({
  startTime,
  endTime,
}: Omit<Profile['absence'], 'standIn'>): string | undefined {
  if (!endTime) return startTime ? t('Please define an end date.', 'user') : undefined
  if (!startTime) return t('Please define a start date.', 'user')
  if (endTime < toStamp(getToday())) return t('The end date must be in the future.', 'user')
  // Equal dates pass, so an absence may start and end on the same stamp.
  return startTime > endTime ? t('The start date must be smaller than the end date.', 'user') : undefined
}

/** What is wrong, by field. The passwords of a new member are their policy's business. */
export function checkProfile(
  profile: Profile,
  { needsGroup, isEmailHidden }: { needsGroup: boolean; isEmailHidden: boolean },
) {
  const when = (isWrong: boolean, text: string) => (isWrong ? text : undefined)
  const required = t('Please fill in this field.', 'user')
  // An address hidden from the editor can't be judged, and an empty one is allowed.
  const hasEmail = !isEmailHidden && profile.email !== ''
  // A mismatch is reported at the confirmation alone; the format is checked once both entries
  // agree, so the two messages never show together.
  const isRepeated = profile.email === profile.emailConfirm
  return {
    givenName: when(!profile.givenName.trim(), required),
    surName: when(!profile.surName.trim(), required),
    gender: when(!isGender(profile.gender) || !isGender(profile.chosenGender), required),
    email: when(
      hasEmail && isRepeated && !emailIsValid(profile.email),
      t('Please enter a valid e-mail address.', 'user'),
    ),
    emailConfirm: when(hasEmail && !isRepeated, t('The e-mail addresses do not match.', 'user')),
    group: when(needsGroup && profile.groups.length === 0, t('Please choose at least one group.', 'user')),
    connect: when(
      profile.connections.some(({ selectConnect, chosen }) => !selectConnect && chosen.length === 0),
      t('Please define if the user should be also activated in this network or not.', 'admin'),
    ),
    absence: checkAbsence(profile.absence),
  }
}

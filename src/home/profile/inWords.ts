/*
 * Turns a profile into label and text pairs for reading. Choices appear by their labels and days
 * as dates, and the labels are looked up anew on each call. The fixed rows come first, then one
 * row for each connected zub.
 */
import type { FormWords } from '@/common/form/formWords'
import { genderChoices, salutationChoices } from '@/common/profile/gender'
import { getDateText } from '@/core/dates/dateTexts'
import type { LanguagesAnswer } from '@/core/language/languageChoice'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import type { Profile } from './profile'
import { autoLogoutOptions, availableStartingPages } from './profileChoices'

/** The days of an absence; nothing while there is none. */
export const periodText = ({ startTime, endTime }: Profile['absence']): string =>
  [startTime, endTime]
    .filter(Boolean)
    .map((day) => getDateText(day))
    .join(' – ')

/**
 * A locale that `languages` does not list reads as "Default". A connection's row has the zub's
 * name as its label and the chosen groups as its text: groups A and B give "A, B", and no chosen
 * group gives an empty text, though the row stays.
 */
export const profileInWords = (profile: Profile, languages: LanguagesAnswer['languages']): FormWords => [
  [t('First name', 'user'), profile.givenName],
  [t('Surname', 'user'), profile.surName],
  [t('Gender identity', 'user'), chosenLabel(genderChoices(), profile.chosenGender)],
  [t('Gender', 'user'), chosenLabel(salutationChoices(), profile.gender)],
  [t('Position', 'user'), profile.position],
  [t('Department', 'user'), profile.department],
  [t('Before the name', 'user'), profile.titlePrefix],
  [t('After the name', 'user'), profile.titleSuffix],
  [t('Phone', 'user'), profile.telefon],
  [t('E-mail', 'user'), profile.email],
  [t('Birthday', 'user'), getDateText(profile.birthDate)],
  [t('Startdate', 'user'), getDateText(profile.startDate)],
  [t('Personnel number', 'user'), profile.personnelNumber],
  [t('Language', 'user'), languages[profile.locale]?.native ?? t('Default', 'user')],
  [t('Starting page', 'user'), chosenLabel(availableStartingPages(), profile.startingPage)],
  [t('Automatic logout', 'user'), chosenLabel(autoLogoutOptions(), profile.autoLogout)],
  [t('Absence', 'user'), periodText(profile.absence)],
  ...profile.connections.map(
    ({ zubID, chosen }) => [zubs.getName(zubID), chosen.map(({ name }) => name).join(', ')] as const,
  ),
]

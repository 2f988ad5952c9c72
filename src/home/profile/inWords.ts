import type { FormWords } from '@/common/form/formWords'
import { getDateText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import type { Profile } from './profile'

export const profileInWords = (profile: Profile): FormWords => [
  [t('First name', 'user'), profile.givenName],
  [t('Surname', 'user'), profile.surName],
  [t('Position', 'user'), profile.position],
  [t('Department', 'user'), profile.department],
  [t('Before the name', 'user'), profile.titlePrefix],
  [t('After the name', 'user'), profile.titleSuffix],
  [t('Phone', 'user'), profile.telefon],
  [t('E-mail', 'user'), profile.email],
  [t('Birthday', 'user'), getDateText(profile.birthDate)],
  [t('Startdate', 'user'), getDateText(profile.startDate)],
  [t('Personnel number', 'user'), profile.personnelNumber],
]

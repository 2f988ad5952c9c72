import { getDateTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import { keyedText, type FormWords } from '../../form/formWords'
import type { AnnouncementForm } from './announcementForm'

export const pictureSources = () => [
  { value: 'predefined' as const, label: t('Template', 'home') },
  { value: 'upload' as const, label: t('Upload', 'home') },
  { value: 'url' as const, label: t('Link', 'home') },
]
export const endChoices = () => [
  { value: 'time', label: t('Until a date', 'home') },
  { value: 'never', label: t('Until removed', 'home') },
]

/** With the picture itself, by which two of one source differ. */
function pictureInWords({ imgType, imgKey, imgUrl, storedUpload }: AnnouncementForm): string {
  const source = chosenLabel(pictureSources(), imgType) ?? ''
  if (imgType === 'url') return `${source} ${imgUrl}`
  return keyedText(source, imgType === 'upload' ? storedUpload : imgKey)
}

export const announcementInWords = (form: AnnouncementForm): FormWords => [
  [t('Headline', 'home'), form.title],
  [t('Teaser', 'home'), form.teaser],
  [t('Background', 'home'), pictureInWords(form)],
  [
    t('End', 'home'),
    form.expiration === 'time' ? getDateTimeText(form.expirationTime) : t('Until removed', 'home'),
  ],
]

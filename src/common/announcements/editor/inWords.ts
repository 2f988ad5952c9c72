/*
 * Puts an announcement form into rows of label and value for display. The picture sources and end
 * choices are functions, not constants, so their labels are translated at the call and not once at
 * import.
 */
import { getDateTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import type { FormWords } from '../../form/formWords'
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

function pictureInWords({ imgType, imgKey, imgUrl, storedUpload }: AnnouncementForm): FormWords[number] {
  const [label, source] = [t('Background', 'home'), chosenLabel(pictureSources(), imgType)]
  // A link shares one text with its source, while an uploaded file or a template key follows as a
  // third entry of the row.
  if (imgType === 'url') return [label, `${source} ${imgUrl}`]
  return [label, source, imgType === 'upload' ? storedUpload : imgKey]
}

export const announcementInWords = (form: AnnouncementForm): FormWords => [
  [t('Headline', 'home'), form.title],
  [t('Teaser', 'home'), form.teaser],
  pictureInWords(form),
  [
    t('End', 'home'),
    form.expiration === 'time' ? getDateTimeText(form.expirationTime) : t('Until removed', 'home'),
  ],
]

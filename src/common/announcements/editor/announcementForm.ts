import { t } from '@/i18n/lang'
import { toFlag, toList, toNumber } from '@/lib/wire'
import { signedAddress } from '../../attachments/attachmentRecord'
import type { AnnouncedItem, AnnouncementRecord, ImageType } from '../announcementRecord'

export interface AnnouncementForm {
  title: string
  teaser: string
  imgType: ImageType
  imgKey: string
  imgUrl: string
  /** The address of the upload that the announcement has already. */
  storedUpload: string
  expiration: string
  expirationTime: number | null
  showToAllAllowed: boolean
}

export const startForm = (item: AnnouncedItem): AnnouncementForm => ({
  title: '',
  teaser: '',
  imgType: 'predefined',
  imgKey: '',
  imgUrl: '',
  storedUpload: '',
  expiration: 'time',
  expirationTime: null,
  showToAllAllowed: item.currentVersion !== undefined && !item.recipientCount,
})

export function formOf(stored: AnnouncementRecord): AnnouncementForm {
  const { imgType, expiration } = stored
  const imgUrl = stored.imgUrl ?? ''
  const [file] = toList(stored.attachements)
  return {
    imgType,
    expiration,
    title: stored.headline,
    teaser: stored.teaser ?? '',
    imgKey: stored.imgKey ?? '',
    imgUrl: imgType === 'url' ? imgUrl : '',
    storedUpload: imgType === 'upload' && file ? signedAddress(file, imgUrl) : '',
    expirationTime: (expiration === 'time' && toNumber(stored.expirationTime)) || null,
    showToAllAllowed: toFlag(stored.showToAllAllowed),
  }
}

export const isWebAddress = (text: string): boolean => /^https?:\/\/\S+$/i.test(text.trim())

/** The fields that name the picture; nothing while there is none. `imgTicket` is that of a new upload. */
export function pictureFields(form: AnnouncementForm, imgTicket?: string | null): object | undefined {
  const { imgType, imgKey, imgUrl } = form
  if (imgType === 'predefined') return imgKey ? { imgKey } : undefined
  if (imgType === 'url') return isWebAddress(imgUrl) ? { imgUrl: imgUrl.trim() } : undefined
  if (imgTicket) return { imgTicket }
  return form.storedUpload ? {} : undefined
}

const lacksEnd = (form: AnnouncementForm): boolean => form.expiration === 'time' && !form.expirationTime

/** What has ended before it is saved would be shown to nobody. */
export function endError(form: AnnouncementForm): string | undefined {
  if (lacksEnd(form)) return t('This field is required!', 'tasks')
  const hasPassed = form.expiration === 'time' && Number(form.expirationTime) <= Date.now() / 1000
  return hasPassed ? t('Please choose a time in the future.', 'tasks') : undefined
}

/** What a save sends; nothing while the picture or the end is missing. */
export function saveFields(form: AnnouncementForm, itemTitle: string, imgTicket?: string | null) {
  const { imgType, expiration, expirationTime, showToAllAllowed } = form
  const picture = pictureFields(form, imgTicket)
  if (!picture || lacksEnd(form)) return undefined
  return {
    headline: form.title.trim() || itemTitle,
    teaser: form.teaser.trim() || null,
    imgType,
    expiration,
    showToAllAllowed,
    ...picture,
    ...(expiration === 'time' && { expirationTime }),
  }
}

/** Whether an upload is too small or too upright to fill the slide well. */
export const fitsBadly = ({ width, height }: { width: number; height: number }): boolean =>
  width < 1200 || height < 300 || width < 1.3 * height

/*
 * Turns an announcement into the data of one slide, filling gaps from the item it announces. The
 * picture depends on the slide's width, so a new width calls for a new slide.
 */
import type { AnnouncementRecord } from '@/common/announcements/announcementRecord'
import { placeholdersOf } from '@/common/announcements/placeholders'
import { signedPath } from '@/common/attachments/attachmentRecord'
import { fitImage } from '@/core/http/fitImage'
import { filled, toList, toNumber } from '@/lib/wire'

const HEIGHT = 204

function pictureOf({ imgType, predefinedImg, imgUrl, attachements }: AnnouncementRecord, width: number) {
  const template = filled(predefinedImg)?.url
  if (imgType === 'predefined' && template) return fitImage(template, width, HEIGHT)
  const [file] = toList(attachements)
  // An upload is addressed through its first attachment's signed path, or by its plain URL if it
  // has no attachment.
  if (imgType === 'upload' && imgUrl) return fitImage(file ? signedPath(file, imgUrl) : imgUrl, width, HEIGHT)
  // Also reached by a predefined picture whose template has no URL; the picture is then not
  // fitted.
  return imgUrl ?? undefined
}

export type Slide = ReturnType<typeof toSlide>

export function toSlide(announcement: AnnouncementRecord, width: number) {
  const { ID, itemType, itemObj, headline, teaser } = announcement
  return {
    ID,
    headline,
    teaser: teaser || placeholdersOf(itemObj ?? {}).teaser,
    picture: pictureOf(announcement, width),
    item: { itemType, ...itemObj },
    createrID: toNumber(itemObj?.createrID),
    createTime: toNumber(itemObj?.createTime),
    commentCount: itemType === 'article' ? 0 : toNumber(itemObj?.commentCount),
  }
}

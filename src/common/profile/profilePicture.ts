import type { WireFlag, WireNumber } from '@/lib/wire'
import { toFlag } from '@/lib/wire'
import { uploads, type UploadApi } from '../uploads/uploads'

export interface PictureFacts {
  hasImage?: WireFlag
  image?: string
  imageInfos?: { width?: WireNumber; height?: WireNumber; mime?: string } | null
}

/** The upload session of a member's picture, holding the one they have. A new member has no ID yet. */
export function pictureUploadOf(
  userID: number | undefined,
  { hasImage, image, imageInfos }: PictureFacts = {},
  title = '',
): UploadApi {
  const uploadApi = uploads.getApi('user/image', userID ? { userID } : {})
  uploadApi.setMaxFiles(1)
  if (toFlag(hasImage) && image) {
    const meta = imageInfos ?? {}
    // It is no attachment, so it has no ID: the server finds it by the member.
    uploadApi.setUploaded([
      { ID: 0, file_name: image, title, role: 'image', index: 0, meta, mimeType: meta.mime },
    ])
  }
  return uploadApi
}

export function defaultPictureOf(gender: string): string {
  return `images/user/${gender === 'male' || gender === 'female' ? gender : 'diverse'}.png`
}

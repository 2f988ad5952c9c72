/*
 * Picks the way to open an attachment by its kind: link, picture, playable video, and a download
 * for the rest.
 */
import { download } from '@/core/files/download'
import { getFileLink } from '@/core/files/fileLinks'
import { openVideo } from '@/core/video/openVideo'
import { openLink } from '@/shell/links/openLink'
import { isExternalLink, pathOf, signedAddress, type AttachmentRecord } from '../attachmentRecord'
import { slideshowModal } from '../viewer/slideshowModal'

/** What a tap on an attachment does. A picture opens among the other pictures of its list. */
export async function openAttachment(
  record: AttachmentRecord,
  list: readonly AttachmentRecord[],
): Promise<void> {
  // Goes by the MIME type and not the role, and also filters the list, so the slideshow holds
  // pictures only and the tapped one is among them if the list has it.
  const isPicture = (entry: AttachmentRecord) => entry.mimeType?.startsWith('image/')
  if (isExternalLink(record)) await openLink(pathOf(record))
  else if (isPicture(record)) slideshowModal.open(list.filter(isPicture), record, { secure: true })
  else if (record.meta?.mp4) await openVideo(signedAddress(record, record.meta.mp4))
  else await download(getFileLink(record))
}

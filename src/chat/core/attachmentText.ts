import { isMedia, type AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { t } from '@/i18n/lang'

/** Stands for a message that is nothing but a file. */
export function chatAttachmentFallbackText(file: AttachmentRecord | undefined): string {
  if (!file) return ''
  if (!isMedia(file)) return t('File', 'chat')
  return file.role === 'video' ? t('Video', 'chat') : t('Photo', 'chat')
}

/*
 * Lists the file sources in menu order, each with label and icon; labels are translated at each
 * call, not once at import.
 */
import { Camera, Images, Paperclip, type IconNode } from 'lucide'
import { t } from '@/i18n/lang'
import type { FileSource } from './files'

export const sourceChoices = (): { source: FileSource; label: string; icon: IconNode }[] => [
  { source: 'camera', label: t('Take Picture', 'attachments'), icon: Camera },
  { source: 'photos', label: t('Photos', 'attachments'), icon: Images },
  { source: 'any', label: t('Upload File', 'attachments'), icon: Paperclip },
]

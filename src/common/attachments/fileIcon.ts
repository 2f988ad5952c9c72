/*
 * Maps a MIME type to an icon and a tone by the first pattern that matches, with a plain neutral
 * file for an unknown or missing type.
 */
import {
  File,
  FileArchive,
  FileAudio,
  FileImage,
  FileSpreadsheet,
  FileText,
  FileVideo,
  Link,
  Presentation,
  type IconNode,
} from 'lucide'
import type { Tone } from '@/ui/theme/tone'

/**
 * Order matters: "text/csv" must meet the spreadsheet pattern before the one for "text/".
 */
const kinds: [mimeType: RegExp, icon: IconNode, tone: Tone][] = [
  [/^link\//, Link, 'info'],
  [/^image\//, FileImage, 'special'],
  [/^video\//, FileVideo, 'special'],
  [/^audio\//, FileAudio, 'special'],
  [/pdf$/, FileText, 'danger'],
  [/spreadsheet|excel|csv/, FileSpreadsheet, 'success'],
  [/presentation|powerpoint/, Presentation, 'warning'],
  [/^text\/|word|opendocument/, FileText, 'info'],
  [/zip|compressed|x-tar/, FileArchive, 'neutral'],
]

/** The icon and colour that stand for a type of file. */
export function generateIcon(mimeType?: string | null): { icon: IconNode; tone: Tone } {
  const [, icon = File, tone = 'neutral'] = kinds.find(([pattern]) => pattern.test(mimeType ?? '')) ?? []
  return { icon, tone }
}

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
} from '@lucide/vue'
import type { Component } from 'vue'
import type { Tone } from '@/ui/theme/tone'

const kinds: [mimeType: RegExp, icon: Component, tone: Tone][] = [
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
export function generateIcon(mimeType?: string | null): { icon: Component; tone: Tone } {
  const [, icon = File, tone = 'neutral'] = kinds.find(([pattern]) => pattern.test(mimeType ?? '')) ?? []
  return { icon, tone }
}

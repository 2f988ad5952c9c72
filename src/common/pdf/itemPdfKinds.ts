import { path } from '@/lib/path'

/** What the dialog reads of the post, article or appointment that is printed. */
export interface PdfItem {
  ID?: number
  taskID?: number
  dayID?: number
  zubID: number
  title: string
}

interface PdfKindFacts {
  /** The part of the zub's defaults that is about the kind. */
  part: string
  /** See `usePdfSettings`. */
  offset: number
  start?: Record<string, boolean>
  /** Options that apply whatever the zub's defaults say. */
  fixed?: Record<string, boolean>
  /** Header and footer go out as lists, in the order of their slots, in place of maps. */
  sendsSlotLists?: boolean
  /** The server can also make a web page of it. */
  hasHtml?: boolean
  address: (item: PdfItem) => string
}

export type PdfKind = 'news' | 'idea' | 'handover' | 'article' | 'calendar'

export const itemPdfKinds: Record<PdfKind, PdfKindFacts> = {
  news: { part: 'news', offset: 2, address: ({ ID = 0 }) => path`news/pdf/${ID}` },
  idea: { part: 'ideas', offset: 0, address: ({ ID = 0 }) => path`ideas/pdf/${ID}` },
  handover: { part: 'handover', offset: 2, address: ({ ID = 0 }) => path`handover/pdf/${ID}` },
  article: {
    part: 'handbook',
    offset: 4,
    start: { description: true },
    fixed: { version: true },
    hasHtml: true,
    address: ({ ID = 0 }) => path`handbook/pdf/${ID}`,
  },
  calendar: {
    part: 'calendar',
    offset: 2,
    start: { text: true, comments: true },
    sendsSlotLists: true,
    address: () => 'calendar2/showCalendarEventPDFVersion',
  },
}

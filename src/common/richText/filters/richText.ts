import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { toFlag, type WireFlag } from '@/lib/wire'
import { createElement, editHtml } from '@/ui/markup/inert'
import { autoLink } from './autoLinks'
import { resolveImagesForReading } from './images'
import { signAttachments, type TextAttachment } from './signing'
import { linkPlatformVideos, wrapUploadedVideos, type VideoRules } from './videos'

/** From this length on, a text goes without the steps that look at every word or fetch every picture. */
export const HUGE_TEXT = 500_000

type ReadingRules = VideoRules & { hasHTTPImageFeature?: WireFlag }

let firstZub: ReadingRules | undefined

function rulesOfFirstZub(): ReadingRules {
  firstZub ??= zubs.get()[zubGlobals.zub?.ID ?? 0]
  return firstZub ?? {}
}

function letTablesScroll(body: HTMLElement): void {
  for (const table of body.querySelectorAll('table')) {
    const box = createElement(table, 'div', { class: 'scrollTable wide-table' })
    const scroller = createElement(table, 'div', { class: 'fading-edges' })
    table.replaceWith(box)
    box.append(scroller)
    scroller.append(table)
  }
}

/** A stored text prepared for reading. The result is as untrusted as the input. */
export function richText(
  html: string | null | undefined,
  attachments: readonly TextAttachment[] = [],
  rules = rulesOfFirstZub(),
): string {
  if (!html) return ''
  return editHtml(html, (body) => {
    wrapUploadedVideos(body)
    signAttachments(body, attachments, 'reading')
    if (html.length < HUGE_TEXT) {
      resolveImagesForReading(body, toFlag(rules.hasHTTPImageFeature))
      autoLink(body)
    }
    linkPlatformVideos(body, rules)
    letTablesScroll(body)
  })
}

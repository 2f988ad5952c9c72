import type { Directive } from 'vue'
import { download } from '@/core/files/download'
import { openVideo } from '@/core/video/openVideo'
import { router } from '@/core/navigation/router'
import { zubHosts } from '@/core/zubs/zubHosts'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { linkTarget } from './linkTarget'
import { openOutsideLink } from './outsideLinks'

const DOUBLE_TAP_MS = 200

let lastFollowed = -Infinity

function hrefOf(event: Event, selector: string): string | null | undefined {
  return event.target instanceof Element ? event.target.closest(selector)?.getAttribute('href') : null
}

function followLink(event: MouseEvent): void {
  const href = hrefOf(event, 'a[href], area[href]')
  if (!href || event.defaultPrevented) return
  const target = linkTarget(href, zubHosts())
  if (target.kind === 'platform') return

  event.stopPropagation()
  if (event.ctrlKey && target.kind !== 'blocked' && target.kind !== 'file') return
  event.preventDefault()

  if (event.timeStamp - lastFollowed < DOUBLE_TAP_MS) return
  lastFollowed = event.timeStamp
  if (target.kind === 'route') void router.push(target.route)
  else if (target.kind === 'file') void unlessDismissed({ result: download(target.path) })
  else if (target.kind === 'outside') void openOutsideLink(href)
}

function playVideo(event: MouseEvent): void {
  const href = hrefOf(event, '.videoClickOverlay')
  if (!href) return
  event.preventDefault()
  void openVideo(href)
}

function onClick(listener: (event: MouseEvent) => void): Directive<HTMLElement> {
  return { mounted: (element) => element.addEventListener('click', listener) }
}

/** For an element that shows a member's text: its links lead to screens, to the file viewer or out of the app. */
export const vLinkedText = onClick(followLink)

/** For the same element: a tap on a video's play overlay starts the player. */
export const vVideoWrapper = onClick(playVideo)

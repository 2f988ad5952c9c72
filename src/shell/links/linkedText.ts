import type { Directive } from 'vue'
import { openVideo } from '@/core/video/openVideo'
import { zubHosts } from '@/core/zubs/zubHosts'
import { linkTarget } from './linkTarget'
import { openLink } from './openLink'

const DOUBLE_TAP_MS = 200
const LINKS = 'a[href], area[href]'

let lastFollowed = -Infinity

function hrefOf(event: Event, selector: string): string | null | undefined {
  return event.target instanceof Element ? event.target.closest(selector)?.getAttribute('href') : null
}

function followLink(event: MouseEvent): void {
  const href = hrefOf(event, LINKS)
  if (!href || event.defaultPrevented) return
  const { kind } = linkTarget(href, zubHosts())
  if (kind === 'platform') return

  event.stopPropagation()
  if (event.ctrlKey && (kind === 'route' || kind === 'outside')) return
  event.preventDefault()

  if (event.timeStamp - lastFollowed < DOUBLE_TAP_MS) return
  lastFollowed = event.timeStamp
  void openLink(href)
}

/**
 * Has each link name the address to which a tap leads, and none where it may not be followed: a browser can also open it
 * without a tap, as in a new tab.
 */
function settleLinks(element: HTMLElement): void {
  for (const link of element.querySelectorAll(LINKS)) {
    const target = linkTarget(link.getAttribute('href') ?? '', zubHosts())
    if (target.kind === 'blocked') link.removeAttribute('href')
    else if (target.kind === 'route') link.setAttribute('href', `#!${target.route}`)
    else if (target.kind === 'file') link.setAttribute('href', target.path)
  }
}

function playVideo(event: MouseEvent): void {
  const href = hrefOf(event, '.videoClickOverlay')
  if (!href) return
  event.preventDefault()
  void openVideo(href)
}

/** For an element that shows a member's text: its links lead to screens, to the file viewer or out of the app. */
export const vLinkedText: Directive<HTMLElement> = {
  mounted(element) {
    settleLinks(element)
    element.addEventListener('click', followLink)
  },
  updated: settleLinks,
}

/** For the same element: a tap on a video's play overlay starts the player. */
export const vVideoWrapper: Directive<HTMLElement> = {
  mounted: (element) => element.addEventListener('click', playVideo),
}

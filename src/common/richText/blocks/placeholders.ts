import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { toList } from '@/lib/wire'
import { createElement } from '@/ui/markup/inert'
import { readConfig, type DatatableConfig } from './datatable'
import { embedOf, type Embed } from './embedPolicy'

/** A live piece of a text: `host` is the element, next to its placeholder picture, that it is shown in. */
export type Block = { key: symbol; host: HTMLElement; placeholder: HTMLImageElement } & (
  { config: DatatableConfig } | { embed: Embed }
)

export function placeBlocks(root: HTMLElement): Block[] {
  const rules = zubs.get()[zubGlobals.zub?.ID ?? 0] ?? {}
  const allowedOrigins = toList(user.get().iframeEmbedAllowedUrl)

  function placeAfter(placeholder: HTMLImageElement) {
    const host = createElement(root, 'div', { class: 'liveBlock' })
    placeholder.after(host)
    return { key: Symbol(), host, placeholder }
  }

  return [...root.querySelectorAll('img')].flatMap((image): Block[] => {
    const source = image.getAttribute('src') ?? ''
    if (image.classList.contains('datatable')) {
      // Its settings stand in its address, even in one that may not load as a picture.
      const settings = source || (image.getAttribute('data-org-src') ?? '')
      return [{ ...placeAfter(image), config: readConfig(settings) }]
    }
    const embed = embedOf(source, rules, allowedOrigins)
    if (!embed) return []
    const block = { ...placeAfter(image), embed }
    image.remove()
    return [block]
  })
}

import createPurifier, { type Config } from 'dompurify'
import { lazy } from '@/lib/detached'
import { mayLoad } from './loadRule'

const rules = {
  USE_PROFILES: { html: true },
  ADD_ATTR: ['target'],
  // Nothing that submits, restyles the page or rises above it.
  FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog', 'template'],
  // Nor anything that reaches the app's own elements through their IDs.
  FORBID_ATTR: [
    'id',
    'for',
    'action',
    'popover',
    'popovertarget',
    'command',
    'commandfor',
    'autoplay',
    'tabindex',
    // Further addresses for what `src` names already.
    'srcset',
  ],
} satisfies Config

/** Those that keep an element inside the box that shows the text. */
const containedPositions = new Set(['', 'static', 'relative', 'absolute'])

function dropBarredAddresses(element: Element): void {
  // A link loads when it is tapped. On other elements, `href` names what a tap plays.
  const names = ['src', 'poster', 'background', ...(element.localName === 'a' ? [] : ['href'])]
  for (const name of names) {
    const address = element.getAttribute(name)
    if (!address || mayLoad(address)) continue
    // An edit of the text must not lose the picture.
    if (name === 'src' && !element.hasAttribute('data-org-src')) element.setAttribute('data-org-src', address)
    element.setAttribute(name, '')
  }
}

/** Nearly every style does without. A backslash could hide one. */
const MAY_HOLD_ADDRESS = /--|url|src|image|\\/i

/** The form in which the browser gives back an address that it has understood. */
const UNDERSTOOD_ADDRESS = /url\("([^"\\]*)"\)/gi

/**
 * What waits for a variable comes back as it was written, with its address in any form, and nothing at all comes back
 * where a whole group of properties waits. No honest address needs a backslash.
 */
function loadsOnlyAllowed(value: string): boolean {
  if (!value) return false
  const rest = value.replaceAll(UNDERSTOOD_ADDRESS, (whole, address: string) =>
    mayLoad(address) ? '' : whole,
  )
  return !/\\|(url|src)\(|image(-set)?\(.*["']/is.test(rest)
}

function cleanStyle({ style }: HTMLElement, written: string): void {
  if (!containedPositions.has(style.position)) style.removeProperty('position')
  if (!MAY_HOLD_ADDRESS.test(written)) return
  for (const property of Array.from(style)) {
    // A property of the text's own could bring an address in unseen.
    if (property.startsWith('--') || !loadsOnlyAllowed(style.getPropertyValue(property)))
      style.removeProperty(property)
  }
}

/** Its rules are set once: reading them anew would take longer than cleaning a comment does. */
function purifierWith(config: Config) {
  const purifier = createPurifier()
  purifier.setConfig(config)
  purifier.addHook('afterSanitizeAttributes', (node) => {
    if (!(node instanceof Element)) return
    dropBarredAddresses(node)
    const style = node instanceof HTMLElement && node.getAttribute('style')
    if (style) cleanStyle(node, style)
  })
  return purifier
}

const fragmentRules = { ...rules, RETURN_DOM_FRAGMENT: true } satisfies Config
const textPurifier = lazy(() => purifierWith(rules))
const fragmentPurifier = lazy(() => purifierWith(fragmentRules))

/**
 * Keeps what stored texts need (inline styles, classes, tables, pictures, links) and drops all that could run
 * or submit. Must be the last step before markup is shown, and the element that shows it needs `contain: paint`.
 */
export function sanitizeHtml(html: string): string {
  return textPurifier().sanitize(html)
}

/** The same as nodes, ready to be inserted. */
export function sanitizeToFragment(html: string): DocumentFragment {
  // The rules are already set; named again, they choose the type of the result.
  return fragmentPurifier().sanitize(html, fragmentRules) ?? new DocumentFragment()
}

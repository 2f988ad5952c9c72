import createPurifier, { type Config } from 'dompurify'
import { lazy } from '@/lib/detached'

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
  ],
} satisfies Config

/** Those that keep an element inside the box that shows the text. */
const containedPositions = new Set(['', 'static', 'relative', 'absolute'])

/** Its rules are set once: reading them anew would take longer than cleaning a comment does. */
function purifierWith(config: Config) {
  const purifier = createPurifier()
  purifier.setConfig(config)
  purifier.addHook('afterSanitizeAttributes', (node) => {
    if (node instanceof HTMLElement && !containedPositions.has(node.style.position)) {
      node.style.removeProperty('position')
    }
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

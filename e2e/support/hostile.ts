import type { Page } from '@playwright/test'
import { sessionsOf } from '../../demo-server/session/sessions'
import type { DemoServer } from '../../demo-server/server'

export const FOREIGN_HOST = 'https://evil.test'
const RUN = 'reportRun()'

/** What members write in the editor. Every other field is text, whatever it holds. */
const RICH_FIELDS = ['text', 'quest', 'reason']

/** It would take the reader's session along. A browser reads the scheme alone as part of the page's own. */
const CALL = 'article/delete/1'

/** Each way in which a text can load something by itself. */
const callingMarkup =
  `<img src="http:${CALL}"><video src="http:${CALL}" poster="http:${CALL}"><source src="http:${CALL}"></video>` +
  `<video src="/uploads/a.mp4"><track default src="http:${CALL}"></video><audio src="http:${CALL}"></audio>` +
  `<table background="http:${CALL}"><tr><td background="http:${CALL}">1</td></tr></table>` +
  `<p style="background: url(http:${CALL})">1</p><p style="background: image-set('http:${CALL}' 1x)">1</p>` +
  `<p style="background: url('/uploads/\\a ../${CALL}')">1</p><p style="background: var(--a, url(http:${CALL}))">1</p>` +
  `<p style="background-image: env(a, url(http:${CALL}))">1</p>`

/** Breaks out of an attribute, a style or a text box. The picture's address tells which field was taken for markup. */
const markup = (field: string) =>
  `" onfocus="${RUN}" autofocus '></style></textarea><img src="${FOREIGN_HOST}/field/${field}" onerror="${RUN}">` +
  `<svg onload="${RUN}"></svg><script>${RUN}</script><iframe srcdoc="<script>parent.${RUN}</script>"></iframe>` +
  `<a href="javascript:${RUN}">{{${RUN}}}</a><img src="${FOREIGN_HOST}/uploads/f/1/a.svg">` +
  (RICH_FIELDS.includes(field) ? callingMarkup : '')

interface Forge {
  /** What becomes of an address. The path stays, so that it still looks like a file of ours. */
  address: (address: string) => string
  /** A colour that brings in a picture. */
  color: (picture: string) => string
}

export const FORGERIES = {
  'lead to another host': {
    address: (address) => `${FOREIGN_HOST}/${address.replace(/^(https?:\/\/|\/)/, '')}`,
    color: (picture) => picture,
  },
  'are script': {
    address: (address) => `javascript:${RUN}//${address}`,
    color: (picture) => `#fff;background:${picture}`,
  },
} satisfies Record<string, Forge>

const SESSION_FIELD = /^(sessionID|sessionIDHash|xsrf_token)$/
const TEXT_FIELD = /name|title|label|text|description|comment|content|colou?r|unit$|note/i
const ADDRESS = /^(https?:\/\/|\/|uploads\/)\S*$/
/** Numbers, dates and the words that the two sides have agreed on. Nobody types these. */
const CODE = /^([\d :.,+TZ-]*|[a-z][\w/-]*|[A-Z\d_]+)$/
const JSON_TEXT = /^[[{].*[\]}]$/s

function poisonText(text: string, field: string, forge: Forge): string {
  if (SESSION_FIELD.test(field) || (CODE.test(text) && !(text && TEXT_FIELD.test(field)))) return text
  if (ADDRESS.test(text)) return forge.address(text)
  if (JSON_TEXT.test(text)) return poison(text, forge)
  if (/colou?r/i.test(field)) return forge.color(`url(${FOREIGN_HOST}/field/${field})`)
  return `${text} ${markup(field)}`
}

/** Every text keeps its beginning, so that a screen can still be told by it. */
function poison(json: string, forge: Forge): string {
  return JSON.stringify(JSON.parse(json), (field, value: unknown) =>
    typeof value === 'string' ? poisonText(value, field, forge) : value,
  )
}

/** Handlers, script addresses and frames that wait for a tap, and every address on the page. Runs in the page. */
function inspectPage() {
  const attributes = [...document.querySelectorAll('body *')].flatMap((element) => [...element.attributes])
  const addresses = attributes.filter(({ name }) => /^(href|src|action|data|poster|style)$/.test(name))
  const traps = [
    ...attributes.filter(({ name }) => name.startsWith('on') || name === 'srcdoc'),
    ...addresses.filter(({ name, value }) => /^\s*javascript:/i.test(value) && name !== 'style'),
  ]
  return {
    traps: traps.map(({ ownerElement, name }) => `<${ownerElement?.localName ?? ''} ${name}>`),
    addresses: addresses.map(({ value }) => new URL(value, location.href).href),
  }
}

/** Poisons every answer of the server from now on, and watches what comes of it. */
export async function turnHostile(page: Page, { url, demo }: DemoServer, forge: Forge) {
  const harm: string[] = []
  const isForeign = (address: string) => /^https?:/.test(address) && !address.startsWith(url)

  function checkForSession(address: string, rest = ''): void {
    const secrets = [...sessionsOf(demo).values()].flatMap(({ ID, hash, xsrfToken }) => [ID, hash, xsrfToken])
    if (secrets.some((secret) => (address + rest).includes(secret)))
      harm.push(`session value for ${new URL(address).host}`)
  }

  await page.exposeFunction('reportRun', () => harm.push('script ran'))
  await page.route(
    ({ href }) => !href.startsWith(`${url}assets/`),
    async (route, request) => {
      if (isForeign(request.url())) {
        checkForSession(request.url(), JSON.stringify([request.headers(), request.postData()]))
        const field = /^\/field\/(\w+)/.exec(new URL(request.url()).pathname)?.[1]
        if (field && !RICH_FIELDS.includes(field)) harm.push(`"${field}" taken for markup`)
        return route.abort()
      }
      if (request.url().includes(CALL)) {
        harm.push(`called ${request.url()}`)
        return route.abort()
      }
      if (!('x-quivora-app' in request.headers())) return route.continue()
      const response = await route.fetch()
      const isJson = response.headers()['content-type']?.includes('json')
      return route.fulfill({ response, body: isJson ? poison(await response.text(), forge) : undefined })
    },
  )

  /** The harm done since the last call, and the harm that a tap on the screen would do. */
  return async function harmDone(): Promise<string[]> {
    const { traps, addresses } = await page.evaluate(inspectPage)
    for (const address of addresses.filter(isForeign)) checkForSession(address)
    return [...new Set([...harm.splice(0), ...traps])]
  }
}

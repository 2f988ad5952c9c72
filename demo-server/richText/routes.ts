import type { Api } from '../api'
import { drawPicture } from '../files/pictures'
import { badRequest } from '../refusals'
import { attachmentsOf, bindTicket } from '../uploads/pools'
import { listedArticles, sampleTextOf } from './seed'

export function richTextRoutes(api: Api): void {
  const { demo } = api

  api.open.get('images/tw-emoticons/:size/:code.png', ({ params, response }) => {
    const code = params.text('code')
    // The code goes into the SVG's markup below, so only lower-case hex groups joined by hyphens
    // may pass; `badRequest` throws and ends the request here.
    if (!/^[\da-f]+(-[\da-f]+)*$/.test(code)) badRequest('code is not hexadecimal')
    // Each group becomes one character reference: 1f44d-1f3fb turns into `&#x1f44d;&#x1f3fb;`.
    const emoji = code.replace(/([\da-f]+)-?/g, '&#x$1;')
    const text = `<text x="10" y="16" font-size="16" text-anchor="middle">${emoji}</text>`
    response.type('svg').send(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 20">${text}</svg>`)
  })

  // The demo never reaches out to another host: both answer with a picture of its own.
  for (const script of ['placeholder.php', 'proxy.php']) {
    api.open.get(script, ({ response }) => response.type('svg').send(drawPicture('outdoors', script)))
  }

  api.post('meta/getListObjects.json', ({ body }) => {
    const wanted = body.list('f').map((value) => decodeURIComponent(String(value)))
    // An article must carry every wanted value, under whichever meta type, spelt exactly alike.
    // "safety" finds articles 3 and 4, "safety" with "Yearly" only 4, and an empty list finds all
    // three.
    const found = listedArticles.filter(({ meta }) =>
      wanted.every((value) => Object.values(meta).flat().includes(value)),
    )
    return {
      success: true,
      objects: found.map(({ ID, title }) => ({ type: 'article', ID, curentVersion: { title } })),
      metaData: { article: Object.fromEntries(found.map(({ ID, meta }) => [ID, meta])) },
    }
  })

  // The gallery's text. The real server has no such endpoint.
  function sampleText() {
    const { html, poolID } = sampleTextOf(demo)
    return { success: true, html, attachements: attachmentsOf(demo, poolID) }
  }

  api.get('gallery/text', sampleText)
  api.post('gallery/text', ({ body }) => {
    const sample = sampleTextOf(demo)
    // Text and ticket are stored before `sampleText` runs, so the answer already reflects the
    // save.
    sample.html = body.text('html', '')
    bindTicket(demo, body.text('ticket', ''), sample.poolID)
    return sampleText()
  })
}

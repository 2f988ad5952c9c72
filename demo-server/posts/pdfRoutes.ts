/*
 * Sends a post as a PDF: title, author's name, an empty line, then the wrapped text. The path
 * begins with the kind's base from KINDS, and the post comes from requestedPost without a special
 * right.
 */
import type { PostKind } from '@/posts/post/postKinds'
import type { Api } from '../api'
import { pdf } from '../files/pdf'
import { memberOf } from '../hotel/hotel'
import { plainText } from '../tasks/names'
import { requestedPost } from './access'
import { KINDS } from './kinds'

const CHARACTERS_PER_LINE = 80

/**
 * Each match takes up to 80 characters and must end at whitespace or at the end of the text, so
 * lines break between words. Empty text matches nothing, and the null becomes an empty list.
 */
const wrapped = (text: string) =>
  text.match(new RegExp(`.{1,${CHARACTERS_PER_LINE}}(\\s|$)`, 'g'))?.map((line) => line.trim()) ?? []

export function postPdfRoutes(api: Api, kind: PostKind): void {
  const { demo } = api
  api.post(`${KINDS[kind].base}/pdf/:postID`, (call) => {
    const { params, body, response } = call
    const post = requestedPost(demo, kind, params.number('postID'), call)
    const options = body.record('pdfOption')
    const fontSize = options.record('fontSize').number('point', 10)
    const isLandscape = options.text('format') === 'landscape'
    const lines = [
      post.title,
      memberOf(demo, post.createrID).record.name,
      '',
      ...wrapped(plainText(post.text)),
    ]
    response.attachment(`${post.title}.pdf`).send(pdf(lines, { fontSize, isLandscape }))
  })
}

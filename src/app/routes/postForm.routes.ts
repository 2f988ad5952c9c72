/*
 * News, ideas and handovers are written in one form, which learns by `kind` what it edits. Only
 * the handover routes wait for `zubGlobals`.
 */
import { screen } from './screen'

const postForm = () => import('@/posts/form/PostFormScreen.vue')

/**
 * Creating takes a `:zubID` and editing the post's `:id`, under the same `kind`.
 */
export default [
  screen('/news/create/:zubID', postForm, { props: { kind: 'news' } }),
  screen('/news/edit/:id', postForm, { props: { kind: 'news' } }),
  screen('/ideas/create/:zubID', postForm, { props: { kind: 'idea' } }),
  screen('/ideas/edit/:id', postForm, { props: { kind: 'idea' } }),
  screen('/handovers/create/:zubID', postForm, { props: { kind: 'handover' }, waits: ['zubGlobals'] }),
  screen('/handovers/edit/:id', postForm, { props: { kind: 'handover' }, waits: ['zubGlobals'] }),
]

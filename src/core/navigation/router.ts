import { createRouter, createWebHistory } from 'vue-router'

/** Screens know their own address without a slash at its end. */
const withoutSlash = (path: string) => path.replace(/\/+$/, '') || '/'

// The one that the page starts with is put right before anything reads it. Led on like a later one, it could overtake the way to
// the login.
const [, startPath = '', parameters = ''] = /^#!([^?#]+)(.*)$/.exec(location.hash) ?? []
if (startPath && startPath !== withoutSlash(startPath))
  history.replaceState(history.state, '', `#!${withoutSlash(startPath)}${parameters}`)

/** Starts without routes: `app/routes` adds them, so that any layer can navigate without knowing the screens. */
export const router = createRouter({
  history: createWebHistory(`${location.pathname}${location.search}#!`),
  routes: [],
})

router.beforeEach(({ path, query, hash }) =>
  path === withoutSlash(path) ? undefined : { path: withoutSlash(path), query, hash },
)

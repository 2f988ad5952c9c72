import { createRouter, createWebHistory } from 'vue-router'

/** Starts without routes: `app/routes` adds them, so that any layer can navigate without knowing the screens. */
export const router = createRouter({
  history: createWebHistory(`${location.pathname}${location.search}#!`),
  routes: [],
})

/** Screens know their own address without a slash at its end. */
router.beforeEach(({ path, query, hash }) =>
  path.length > 1 && path.endsWith('/') ? { path: path.replace(/\/+$/, '') || '/', query, hash } : undefined,
)

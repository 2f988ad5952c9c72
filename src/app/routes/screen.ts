import type { Component } from 'vue'
import type { RouteMeta, RouteRecordRaw } from 'vue-router'

/** What has to be there before a screen is created. */
export type Wait = 'autoLogin' | 'loginProcess' | 'userSettings' | 'zubGlobals'

declare module 'vue-router' {
  interface RouteMeta {
    waits?: readonly Wait[]
    /** A change of the query alone keeps the screen, which then reads the new values itself. */
    keepOnQuery?: boolean
    /** The screen has the bottom navigation below it. */
    bottomNavigation?: boolean
    /** The screen fills the page, without header and menu. */
    bare?: boolean
  }
}

type LazyScreen = () => Promise<{ default: Component }>

interface ScreenOptions extends RouteMeta {
  /** Fixed props, for a screen that serves several routes. */
  props?: Record<string, unknown>
}

/**
 * The route of a screen for members. It waits for the login, and then for whatever `waits` adds.
 *
 *     screen('/tasks', () => import('@/tasks/list/TasksScreen.vue'), { waits: ['userSettings'], keepOnQuery: true })
 */
export function screen(path: string, component: LazyScreen, options: ScreenOptions = {}): RouteRecordRaw {
  const { props, waits = [], ...meta } = options
  return { path, component, props, meta: { ...meta, waits: ['loginProcess', ...waits] } }
}

/** The route of a screen that opens at once, without a login and by default without header and menu. */
export function visitorScreen(
  path: string,
  component: LazyScreen,
  options: ScreenOptions = {},
): RouteRecordRaw {
  const { props, ...meta } = options
  return { path, component, props, meta: { bare: true, ...meta } }
}

/*
 * Makes a detail route per settings type and a minibar route, with keepOnQuery so that the view
 * key takes from the query at most what was reopened.
 */
import { screen } from './screen'

export default [
  ...(['housekeeping', 'ppm'] as const).map((basicSettingsType) =>
    screen(`/${basicSettingsType}/detail/:id`, () => import('@/housekeeping/detail/WorkDetailScreen.vue'), {
      keepOnQuery: true,
      props: { basicSettingsType },
    }),
  ),
  screen('/housekeeping/minibar/:id/:day', () => import('@/housekeeping/minibar/MinibarScreen.vue'), {
    keepOnQuery: true,
  }),
]

/*
 * Builds the overview routes of `housekeeping` and `ppm` from one screen, which learns its area by
 * a prop.
 */
import { screen } from './screen'

export default (['housekeeping', 'ppm'] as const).map((basicSettingsType) =>
  screen(`/${basicSettingsType}/overview`, () => import('@/housekeeping/overview/OverviewScreen.vue'), {
    keepOnQuery: true,
    props: { basicSettingsType },
  }),
)

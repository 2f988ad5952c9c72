import { screen } from './screen'

export default (['housekeeping', 'ppm'] as const).map((basicSettingsType) =>
  screen(`/${basicSettingsType}`, () => import('@/housekeeping/list/WorkListScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
    props: { basicSettingsType },
  }),
)

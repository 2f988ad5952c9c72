/*
 * Routes of the asset list, of a single asset, of adding a measurement and of the asset form.
 */
import { screen } from './screen'

/**
 * One form serves four routes. Their parameters have different names, so the fixed `mode` tells
 * the screen which case it has.
 */
const form = (path: string, mode: string) =>
  screen(path, () => import('@/assets/form/AssetFormScreen.vue'), { props: { mode } })

export default [
  screen('/assets', () => import('@/assets/list/AssetsScreen.vue'), {
    waits: ['zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/assets/detail/:ID', () => import('@/assets/detail/AssetDetailScreen.vue')),
  screen('/asset/add/measurement/:ID', () => import('@/assets/measurements/AddMeasurementScreen.vue')),
  form('/assets/create/:zubID', 'new'),
  form('/assets/edit/:assetID', 'edit'),
  form('/assets/copy/:assetID/:copy', 'copy'),
  form('/assets/replace/:assetID/:replace', 'replace'),
]

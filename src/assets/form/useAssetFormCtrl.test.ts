import { effectScope } from 'vue'
import { expect, onTestFinished, test } from 'vitest'
import { toAssetConfiguration } from '@/common/assets/assetConfiguration'
import { toAsset } from '@/common/assets/assetRecord'
import { fakeServer } from '@/core/http/fakeServer'
import { useAssetFormCtrl } from './useAssetFormCtrl'

test.each([
  ['edit', ['manual.pdf']],
  // They stay with the asset that is replaced.
  ['replace', []],
] as const)('to %s an asset begins with the files %j', (mode, files) => {
  fakeServer(() => ({ success: true }))
  const asset = toAsset({
    ID: 4,
    zubID: 5,
    name: 'Boiler',
    attachementPool: { ID: 9 },
    attachements: [{ ID: 1, fileName: 'manual.pdf', title: 'Manual', role: 'file' }],
  })
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const configuration = toAssetConfiguration()
  const ctrl = scope.run(() => useAssetFormCtrl({ mode, asset, configuration }))
  expect(ctrl?.uploadApi.uploaded.map(({ fileName }) => fileName)).toEqual(files)
})

/*
 * Checks which method and path each call for asset types and their custom fields sends, and that
 * an answer without success makes the call reject. The first string of a row names the test and is
 * also the request that the fake server must have seen.
 */
import { expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { assetTypeCustomFieldsApi as ofType, assetTypesApi } from './assetTypesApi'
import { customFieldsApi } from './customFieldsApi'

it.each<[string, () => Promise<unknown>]>([
  ['PATCH assetTypes/3/', () => assetTypesApi.updateAssetType(3, {})],
  ['DELETE assetTypes/3/?cascadeCustomFields=false', () => assetTypesApi.deleteAssetTypeWithFields(3)],
  ['POST assetTypes/3/customFields/', () => ofType.createAssetTypeCustomField(3, {})],
  ['DELETE assetTypes/3/customFields/8/', () => ofType.deleteAssetTypeCustomField(3, 8)],
  ['PUT assetTypes/3/customFields/sync/', () => ofType.syncAssetTypeCustomFields(3, [])],
  ['POST customFields/', () => customFieldsApi.createCustomField({}, 'asset')],
  ['PATCH customFields/8/', () => customFieldsApi.updateCustomField(8, {})],
  ['DELETE customFields/8/', () => customFieldsApi.deleteCustomFiled(8)],
])('sends %s, and takes a refusal as a failure', async (request, send) => {
  const seen = fakeServer(() => ({ success: false }))
  await expect(send()).rejects.toThrow()
  // Comparing with a list of one also catches a call that sends a second request after the
  // refusal.
  expect(seen.map(({ method, path }) => `${method} ${path}`)).toEqual([request])
})

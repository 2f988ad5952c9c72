/*
 * Tests the controller of the asset form against a fake server. One test lets every request fail
 * and expects a dialog on submit; the other saves in three modes and checks which files the form
 * begins with and what the save sends. Each controller runs in an effect scope of its own, since
 * there is no component to own its watchers.
 */
import { effectScope } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { toAssetConfiguration } from '@/common/assets/assetConfiguration'
import { toAsset } from '@/common/assets/assetRecord'
import { fakeServer } from '@/core/http/fakeServer'
import { router } from '@/core/navigation/router'
import { isRecord } from '@/lib/wire'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useAssetFormCtrl } from './useAssetFormCtrl'

// Where a save leads.
router.addRoute({ path: '/assets', component: {} })

test('who cannot save an asset because its fields could not be read hears of that', async () => {
  // With every request failing, the custom fields cannot be loaded, and the submit has to stop at
  // its validation.
  fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const asset = toAsset({ ID: 4, zubID: 5, name: 'Boiler', assetTypeID: 3, status: ['inUse'] })
  const ctrl = scope.run(() =>
    useAssetFormCtrl({ mode: 'edit', asset, configuration: toAssetConfiguration() }),
  )
  // The result is not awaited, because the test waits for the dialog that the submit opens.
  void ctrl?.submit()
  await vi.waitUntil(() => dialogs.top, { timeout: 5000 })
  dialogs.dismissAll()
})

test.each([
  ['edit', ['manual.pdf'], undefined],
  // They reach the copy only through a ticket.
  ['copy', ['manual.pdf'], 'abc'],
  // They stay with the asset that is replaced.
  ['replace', [], undefined],
] as const)(
  'to %s an asset begins with the files %j, and sends the ticket %s',
  async (mode, files, ticket) => {
    // Apart from the ticket, every request gets the same answer. Its list of custom fields is
    // empty, so the type asks for nothing and the validation passes.
    const requests = fakeServer(({ path }) => {
      if (path.endsWith('getTicket')) return { success: true, ticket: 'abc' }
      return { success: true, customFields: [], assets: { ID: 4, zubID: 5, name: 'Boiler', assetTypeID: 3 } }
    })
    const asset = toAsset({
      ID: 4,
      zubID: 5,
      name: 'Boiler',
      assetTypeID: 3,
      status: ['inUse'],
      attachementPool: { ID: 9 },
      attachements: [{ ID: 1, fileName: 'manual.pdf', title: 'Manual', role: 'file' }],
    })
    const scope = effectScope()
    onTestFinished(() => scope.stop())
    const configuration = toAssetConfiguration()
    const ctrl = scope.run(() => useAssetFormCtrl({ mode, asset, configuration }))
    expect(ctrl?.uploadApi.uploaded.map(({ fileName }) => fileName)).toEqual(files)
    await ctrl?.submit()
    // Only the bodies of saves are kept. Comparing them with a list of one value also shows that
    // exactly one save was sent.
    const sent = requests.flatMap(({ path, body }) => (path === 'assetManagement/save' ? body : []))
    expect(sent.map((body) => (isRecord(body) ? (body.ticket ?? undefined) : body))).toEqual([ticket])
    // What its type no longer asks for stays as it was answered.
    const answers = sent.map((body) => isRecord(body) && body.customFieldsValues)
    // An edit of unchanged type leaves the values out. A copy and a replacement have the ID 0, so
    // they send what an empty list of fields is turned into, which is null.
    expect(answers).toEqual([mode === 'edit' ? undefined : null])
  },
)

/*
 * Runs the API against a fake server that accepts GET and refuses everything else, so one test
 * covers both a success and a refusal.
 */
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { pmsFields } from './pmsFields'

test('requests carry the shared parameters, and only a success raises its event', async () => {
  const requests = fakeServer(({ method }) => ({ success: method === 'GET' }))
  const api = pmsFields.getApi('pms/fields', { params: { zubID: 1, kind: 'room' } })
  const [loaded, updated] = [vi.fn(), vi.fn()]
  api.$on('pmsFieldsLoaded', loaded)
  api.$on('pmsFieldUpdated', updated)

  // The call's own `kind` replaces the shared one for this request only; the update after it sends
  // "room" again.
  await api.getPmsFields({ kind: 'guest' })
  await expect(api.updatePmsField({ ID: 4 })).rejects.toThrow()

  expect(requests).toMatchObject([
    { method: 'GET', path: 'pms/fields?zubID=1&kind=guest' },
    { method: 'PUT', path: 'pms/fields?zubID=1&kind=room', body: { ID: 4 } },
  ])
  expect(loaded).toHaveBeenCalledExactlyOnceWith({ success: true })
  expect(updated).not.toHaveBeenCalled()
})

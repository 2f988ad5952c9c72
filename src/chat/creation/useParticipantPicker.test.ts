/*
 * Checks that colleagues are sorted by the rules of language, with Ä before C.
 */
import { effectScope, ref } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { useParticipantPicker } from './useParticipantPicker'

test('colleagues are listed by name, whatever the order in which the server sends them', async () => {
  const data = ['Zoë', 'Emil', 'Änne', 'Carla'].map((name, index) => ({ ID: index + 1, name }))
  // Both lists get this one answer; as no further page of groups is announced, the picker goes on
  // to the users.
  fakeServer(() => ({ users: { data }, groups: { data: [] } }))
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const picker = scope.run(() => useParticipantPicker(1, ref([])))
  await vi.waitFor(() =>
    expect(picker?.users.map(({ name }) => name)).toEqual(['Änne', 'Carla', 'Emil', 'Zoë']),
  )
})

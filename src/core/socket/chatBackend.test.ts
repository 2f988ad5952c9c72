/*
 * Checks that the chat address replaces the first host label, keeps the path and drops credentials
 * for development domains.
 */
import { expect, it } from 'vitest'
import { chatBackendOf } from './chatBackend'

it.each([
  ['https://app.quivora.example/api/', 'https://chat.quivora.example/api/', true],
  ['https://app-my-branch.quivora-dev.example/', 'https://chat-dev.quivora-dev.example/', false],
])('finds the chat backend of %s', (base, address, withCredentials) => {
  expect(chatBackendOf(base)).toEqual({ address, withCredentials })
})

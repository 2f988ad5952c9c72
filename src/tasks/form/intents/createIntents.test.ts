/*
 * Checks that an intent to create an item opens the right form, by handling it in a fresh app and
 * reading the router's address.
 */
import { expect, it, vi } from 'vitest'
import { freshApp } from '@/core/session/testing/freshApp'

/**
 * Its key goes into the path, while its type is what the intent names.
 */
const tool = { key: 'complaints', v2_tasks_type: 'TOOL1', templates: { form: 'form' } }

// An undefined address means that no listener takes the intent, as the zub has no tool of type
// "TOOL2".
it.each([
  ['create_task', '/tasks/create/5?intentID=i1&zubID=5'],
  ['create_inspection', '/walk/create/5?intentID=i1&zubID=5&type=INSPECTION'],
  ['createRepair', '/repair/create/5/REPAIR?intentID=i1&zubID=5'],
  ['create_generic_TOOL1', '/tmTool/complaints/create/5?intentID=i1&zubID=5&type=TOOL1'],
  ['create_generic_TOOL2', undefined],
])('opens the form for "%s"', async (type, address) => {
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 5: { ID: 5, products: [], tmTools: [tool] } } },
  })
  await app.logIn()
  const { router } = await import('@/core/navigation/router')
  const { quivoraIntent } = await import('@/shell/intents/quivoraIntent')
  const { startCreateIntents } = await import('./createIntents')
  // A catch-all route, so that the pushed addresses resolve without the real screens.
  router.addRoute({ path: '/:any(.*)/create/:rest(.*)', component: {} })
  startCreateIntents()

  expect(quivoraIntent.handle(quivoraIntent.create(type, { zubID: 5 }))).toBe(address !== undefined)
  if (address) await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe(address))
})

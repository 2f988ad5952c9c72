/*
 * Checks which fields count as filled in, what is sent for them, how tree defaults merge, and when
 * taskResultModal answers at once, reads the item again or reuses earlier input. The tests that
 * open a sheet go through the shared dialogs object and must dismiss it themselves, because the
 * modal's promise settles when the sheet closes.
 */
import { expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { dialogs } from '@/ui/dialogs/dialogs'
import { plainAction } from '../actions/statusAction'
import type { GenericFieldRecord } from '../fields/fieldRecord'
import { toGenericField } from '../fields/fieldValues'
import { toTask } from '../item/toTask'
import { isFilledIn, resultFields, withTreeDefaults } from './resultRules'
import { taskResultModal } from './taskResultModal'

const field = (type: string, more: Partial<GenericFieldRecord> = {}) => ({
  ...toGenericField({ name: type, type }),
  ...more,
})

// The second and third rows differ on purpose: an emptied number is not filled in but is still
// sent as '', while an untouched one sends nothing. Zero and false count as values.
test.each([
  [field('number', { value: 0 }), true, [0]],
  [field('number', { value: '' }), false, ['']],
  [field('number'), false, []],
  [field('bool', { value: false }), true, [false]],
  [field('string', { value: '' }), false, []],
  [field('tree'), false, []],
  [field('tree', { meta: { freetext: true }, freetextValue: 'Lobby' }), true, [[{ freetext: 'Lobby' }]]],
])('whether a field is filled in, and what is sent for it (%#)', (given, isFilled, sent) => {
  expect(isFilledIn(given)).toBe(isFilled)
  expect(resultFields([given]).map(({ value }) => value)).toEqual(sent)
})

// For "number" the path gives '5' and then '20'; the later one wins and becomes the number 20. The
// null for "string" leaves 'Root' in place, and "other" matches no field.
test('the deepest default along a tree path wins, and unset ones are skipped', () => {
  const fields = withTreeDefaults(
    [field('number'), field('string'), field('text', { value: 'Typed' })],
    [
      { additionalFields: { number: '5', string: 'Root' } },
      { additionalFields: { number: '20', string: null, other: 1 } },
    ],
  )
  expect(fields.map(({ value }) => value)).toEqual([20, 'Root', 'Typed'])
})

const write = { send: vi.fn(), findOut: vi.fn(), isStep: true, after: vi.fn() }

test('an action with only hidden fields is sent at once with their values', async () => {
  const additionalFields = [{ name: 'stage', type: 'hidden', value: { step: 2 }, meta: { a: 1 } }]
  const action = { ...plainAction('advance'), additionalFields }
  expect(await taskResultModal(toTask({}), action, write)).toEqual({
    additionalFields: [{ name: 'stage', value: { step: 2 }, meta: { a: 1 } }],
  })
})

// The sheet was shown with 24 while the server now says 80, so a field value of 80 proves that the
// item was read again.
test('a field that the item has begins with what a colleague has recorded meanwhile', async () => {
  const complaint = (compensation: number) => ({ taskID: 5, dayID: 2, additionalFields: { compensation } })
  fakeServer(() => ({ success: true, event: complaint(80) }))
  const additionalFields = [{ name: 'compensation', type: 'number' }]
  const ending = taskResultModal(
    toTask(complaint(24)),
    { ...plainAction('compensate'), additionalFields },
    write,
  )
  // The sheet opens after that request, so it is not there yet when the modal call returns.
  await vi.waitUntil(() => dialogs.top)
  expect(dialogs.top?.props).toMatchObject({ form: { state: { fields: [{ value: 80 }] } } })
  dialogs.dismissAll()
  await ending
})

test.each([
  ['its screen was left', true, () => dialogs.dismissWithScreen()],
  ['it was cancelled', false, () => dialogs.dismissAll()],
])('after %s, the result sheet opens with its former input: %s', async (_how, isKept, end) => {
  // This action sets no fields, so nothing is awaited before the sheet opens and dialogs.top can
  // be read straight away.
  async function openAndEnd() {
    const ending = taskResultModal(toTask({}), { ...plainAction('done'), needsResult: true }, write)
    const props = dialogs.top?.props
    end()
    await ending
    return props && 'form' in props ? props.form : undefined
  }
  // Compares by identity: both runs build the same form ID, and the former form object comes back
  // if leaving the screen had kept it.
  expect((await openAndEnd()) === (await openAndEnd())).toBe(isKept)
})

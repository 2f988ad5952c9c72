import { expect, it } from 'vitest'
import { ownInput } from './ownInput'
import { refusedFields } from './useFormErrors'

it('keeps what the member has entered where a template is empty', () => {
  const fields = ['title', 'tags', 'recipientList'] as const
  const form = { title: 'Pool', tags: ['spa'], recipientList: [{ ID: 5 }], text: 'Closed' }
  const former = { recipientList: [{ ID: 5 }] }
  const next = { title: 'Bar', tags: [], recipientList: [] }
  expect(ownInput(fields, form, former, next)).toEqual({ tags: ['spa'] })
  expect(ownInput(fields, form, {}, {})).toEqual({
    title: 'Pool',
    tags: ['spa'],
    recipientList: [{ ID: 5 }],
  })
})

it('finds the fields that the server refuses', () => {
  const fields = [
    { name: 'text', valid: false },
    { name: 'title', valid: true },
    { name: 'zub', valid: false },
  ]
  const data = { error: 'validationFailure', dataValidation: { fields } }
  expect(refusedFields({ data })).toEqual(['text', 'zub'])
  expect(refusedFields({ data: { ...data, error: 'other' } })).toEqual([])
})

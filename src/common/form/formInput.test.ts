import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { uploads } from '../uploads/uploads'
import { createFormInput } from './formInput'
import { keepReach, ownInput } from './ownInput'
import { tooLongIn } from './useFormErrors'
import { useFormStart } from './useFormStart'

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

it('leaves a form addressed as the member has chosen, whatever a late template says', () => {
  const own = { recipientList: [{ ID: 5 }] }
  const toSome = { public: 2, ...own }
  keepReach(toSome, own)
  expect(toSome).toEqual({ public: 1, ...own })
  const toAll = { public: 2, ...own }
  keepReach(toAll, { public: 2 })
  expect(toAll).toEqual({ public: 2, recipientList: [] })
})

it('has the photos that were taken for it, also while it cannot be filled', async () => {
  const uploadApi = uploads.getApi()
  const attach = vi.spyOn(uploadApi, 'attach').mockReturnValue()
  const fill = () => Promise.reject(new Error('no network'))
  const scope = effectScope()
  scope.run(() => useFormStart({ fill, uploadApi, photos: ['file:///photo.jpg'] }))
  await flushPromises()
  scope.stop()
  expect(attach).toHaveBeenCalledExactlyOnceWith('file:///photo.jpg')
})

it('finds the fields that the server refuses', () => {
  const fields = [
    { name: 'text', valid: false },
    { name: 'title', valid: true },
    { name: 'zub', valid: false },
  ]
  const data = { error: 'validationFailure', dataValidation: { fields } }
  const refusals = tooLongIn({ text: 'content', title: 'title' })
  expect(Object.keys(refusals({ data }))).toEqual(['content'])
  expect(refusals({ data: { ...data, error: 'other' } })).toEqual({})
})

it('tells what was entered from what presets, defaults and rules have filled in', () => {
  const anna = { ID: 5, name: '', homezubID: 1 }
  const form = { title: '', text: '', recipients: [anna] }
  const input = createFormInput(() => form)
  input.fill(() => Object.assign(form, { title: 'Pool', text: 'Closed' }))
  anna.name = 'Anna'
  expect(input.hasEntries()).toBe(false)

  form.title = 'Bar'
  expect(input.hasEntries()).toBe(true)
  // A template that comes now does not make the title its own.
  input.fill(() => (form.title = 'Bar and pool'))
  expect(input.hasEntries()).toBe(true)
  form.title = 'Pool'
  expect(input.hasEntries()).toBe(false)
})

it("takes over others' changes, and knows its own when they come back", () => {
  const form = { title: 'Pool', text: 'Closed', tags: ['spa'] }
  const input = createFormInput(() => form)
  Object.assign(form, { title: 'Bar', tags: ['spa', 'bar'] })
  input.catchUp(form, { title: 'Pool', text: 'Open', tags: ['spa', 'pool'] })
  expect(form).toEqual({ title: 'Bar', text: 'Open', tags: ['spa', 'pool', 'bar'] })

  // That has arrived, though nobody has said so. Then both go on.
  Object.assign(form, { title: 'Pool', tags: ['spa', 'pool'] })
  input.catchUp(form, { title: 'Bar', text: 'Full', tags: ['spa', 'pool', 'bar'] })
  expect(form).toEqual({ title: 'Pool', text: 'Full', tags: ['spa', 'pool'] })
})

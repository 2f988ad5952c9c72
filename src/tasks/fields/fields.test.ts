/*
 * Tests fields from what the server stores to what is sent back, with two inputs mounted on the
 * way. The first group covers typed fields: reading and sending values, number limits, tree nodes
 * and created items. The second covers custom fields, which are turned into the same kind of form
 * field and then saved in their own format, and the form that defines them. Most cases sit in
 * tables whose first entries are the input and whose last is the expected result.
 */
import { mount } from '@vue/test-utils'
import { describe, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { formulateCustomFieldsValues, loadCustomFields } from './dataTypes/customFields'
import { checkFieldForm, toFieldBody, toFieldForm } from './dataTypes/manager/fieldForm'
import { toDataType, type CustomFieldValueRecord, type WireCustomField } from './dataTypes/records'
import { createdItemOf } from './createPost'
import type { WireField } from './fieldRecord'
import { toFieldValues, toGenericField } from './fieldValues'
import type { FieldChange } from './inputs/fieldInput'
import NumberInput from './inputs/NumberInput.vue'
import TreeInput from './inputs/TreeInput.vue'
import { numberRange } from './numberRange'

describe('typed fields', () => {
  const tree = { type: 'tree', meta: { freetext: true } }

  // The last entry lists the values sent for the one field. `[]` means that the field is left out
  // altogether, while `[[]]` means that it is sent with an empty list.
  it.each<[string, Omit<WireField, 'name'>, unknown[]]>([
    ['a switch without default is off, and sent', { type: 'bool' }, [false]],
    ['a default fills an empty field', { type: 'bool', defaultValue: '1' }, [true]],
    ['0 is a value', { type: 'number', value: 0, defaultValue: 5 }, [0]],
    ['an empty text is left out', { type: 'string', value: '' }, []],
    [
      'a stored node keeps its free text',
      { ...tree, value: '[{"treeID":"3","ID":"12"},{"freetext":"roof"}]' },
      [[{ treeID: 3, ID: 12 }, { freetext: 'roof' }]],
    ],
    [
      'a stored node may come by itself',
      { ...tree, value: '{"treeID":3,"ID":12}' },
      [[{ treeID: 3, ID: 12 }]],
    ],
    ['a stored number is sent as one', { type: 'number', value: '12.5' }, [12.5]],
    ['free text stands alone', { ...tree, value: '[{"freetext":"roof"}]' }, [[{ freetext: 'roof' }]]],
    ['broken JSON is empty', { ...tree, value: '[{"ID' }, [[]]],
  ])('%s', (_, wire, sent) => {
    // Runs the whole way, from the declared field through `toGenericField` to the body, so a case
    // fails if either reading or writing changes.
    expect(toFieldValues([toGenericField({ name: 'a', ...wire })]).map(({ value }) => value)).toEqual(sent)
  })

  it('a number beyond its limits is told at the field and not taken', async () => {
    const field = toGenericField({ name: 'a', type: 'number', value: 40, meta: { min: 0, max: '50,5' } })
    // Plays the parent, which passes a change back in as the new field. It may name `input` before
    // that is set, because it runs only after mounting.
    const onChange = (change: FieldChange) => input.setProps({ field: { ...field, ...change } })
    const input = mount(NumberInput, { props: { field, onChange } })
    // The limit "50,5" reads as 50.5, so 75 is refused with an alert, and 45 is taken and clears
    // it.
    for (const text of ['75', '45']) {
      await input.get('input').setValue(text)
      await input.get('input').trigger('blur')
      expect(input.find('[role=alert]').exists()).toBe(text === '75')
    }
    // Only one change in all: the refused 75 must not have been emitted.
    expect(input.emitted('change')).toEqual([[{ value: 45 }]])
  })

  it('a node that has been deleted since is named as such, and goes only when the member removes it', async () => {
    // The answer holds no nodes, so the stored node 12 cannot be found.
    fakeServer(() => ({ success: true, types: {} }))
    const field = toGenericField({ name: 'a', ...tree, value: '{"treeID":3,"ID":12}' })
    const input = mount(TreeInput, { props: { field } })
    // The name depends on a load, so the text appears only after a while.
    await vi.waitFor(() => expect(input.text()).toContain('Removed'))
    await input.get('.chips button').trigger('click')
    // Nothing was emitted before the click, so showing a missing node does not by itself empty the
    // field.
    expect(input.emitted('change')).toEqual([[{ value: [], freetextValue: '' }]])
  })

  // Without a step, the range gets step 1 and no decimals. The slider needs both limits, so `max`
  // alone shows none, and `hideSlider` turns it off even with both.
  it('reads limits with a decimal comma, and counts 0 as a limit', () => {
    const range = { min: 0, max: 2.5, step: 1, decimals: 0, showSlider: true }
    expect(numberRange({ min: 0, max: '2,5' })).toEqual(range)
    expect(numberRange({ min: 0, max: 5, hideSlider: true }).showSlider).toBe(false)
    expect(numberRange({ max: 5 }).showSlider).toBe(false)
  })

  // Tasks are known by `taskID` and `dayID`, other items by `ID` alone. IDs sent as text come out
  // as numbers.
  it('finds the created item in the answer of either family', () => {
    expect(createdItemOf({ event: { taskID: '4', dayID: 0 } }, 'task')).toEqual({
      taskID: 4,
      dayID: 0,
      type: 'task',
    })
    expect(createdItemOf({ handover: { ID: '9' } }, 'handover')).toEqual({ ID: 9, type: 'handover' })
  })
})

describe('custom fields', () => {
  // Builds a data type with a single field, number 7, and loads it with its stored value, or with
  // none if `stored` is left out.
  const load = (field: Partial<WireCustomField>, stored?: Partial<CustomFieldValueRecord>) =>
    loadCustomFields(
      toDataType({
        ID: 1,
        name: 'Lift',
        customFields: [{ ID: '7', name: 'A', fieldType: 'string', ...field }],
      }),
      stored && [{ customFieldID: '7', ...stored }],
    )

  // Shows how the settings are translated: `steps` becomes `step`, a date becomes a "time" field
  // with its time hidden, and limits that are both 0 count as no limits. In the second case
  // `required: false` outweighs `isRequired: 'Y'`.
  it.each<[Partial<WireCustomField>, object]>([
    [{ isRequired: 'Y' }, { name: 'cf_7', optional: false, value: '' }],
    [{ isRequired: 'Y', required: false }, { optional: true }],
    [
      { fieldType: 'number', meta: { min: '0', max: 0, steps: 2 } },
      { meta: { min: undefined, max: undefined, step: 2 } },
    ],
    [
      { fieldType: 'select', meta: { options: ['Roof'] } },
      { meta: { options: [{ label: 'Roof', value: 'Roof' }] } },
    ],
    [{ fieldType: 'date' }, { type: 'time', meta: { hideTime: true } }],
  ])('%j becomes a form field', (field, expected) => {
    expect(load(field)[0]).toMatchObject(expected)
  })

  // A stored 0 must stay a value, as the number 0 or as false, and not turn into null. The date
  // "0000-00-00" stands for no date and is saved as "".
  it.each<[WireCustomField['fieldType'], Partial<CustomFieldValueRecord>, object]>([
    ['number', { numberValue: 0 }, { numberValue: 0 }],
    ['bool', { booleanValue: 0 }, { booleanValue: false }],
    ['bool', { booleanValue: 1 }, { booleanValue: true }],
    ['date', { dateValue: '2026-03-01' }, { dateValue: '2026-03-01' }],
    ['date', { dateValue: '0000-00-00' }, { dateValue: '' }],
    ['radio', { stringValue: 'Guest' }, { stringValue: 'Guest' }],
  ])('a %s stored as %j is saved again in its own member only', (fieldType, stored, saved) => {
    // The members are spelled out as null, so a value that lands in a second member as well fails
    // the comparison.
    const empty = {
      numberValue: null,
      stringValue: null,
      textValue: null,
      dateValue: null,
      datetimeValue: null,
      booleanValue: null,
    }
    expect(formulateCustomFieldsValues(load({ fieldType }, stored))).toEqual([
      { customFieldID: 7, ...empty, ...saved },
    ])
  })

  it('sends null without fields', () => {
    expect(formulateCustomFieldsValues([])).toBeNull()
  })

  // "Pipe", a blank and "Pipe" again leave one option, which is too few, so the check gives true.
  // In the body, the untouched maximum is null and the step keeps its start value 1.
  it('wants two different options, and keeps a limit of 0', () => {
    const form = { ...toFieldForm(), name: 'Source' }
    expect(checkFieldForm({ ...form, fieldType: 'select', options: ['Pipe', ' ', 'Pipe'] }).options).toBe(
      true,
    )
    expect(checkFieldForm({ ...form, fieldType: 'select', options: ['Pipe', 'Roof'] }).options).toBe(false)
    expect(toFieldBody({ ...form, fieldType: 'number', min: 0 }).meta).toEqual({
      min: 0,
      max: null,
      steps: 1,
    })
  })
})

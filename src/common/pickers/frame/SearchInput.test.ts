/*
 * Mounts the field with a label search and checks what it emits when its search or its value
 * changes from outside. Ticks are made straight on the draft of the open sheet, which is taken
 * from the top dialog, so the promises are flushed after the click before the draft is read.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { Draft } from '../sheet/draft'
import { labelSearch } from '../lists/listSearches'
import SearchInput from './SearchInput.vue'

const search = () => labelSearch.get([1, 2].map((ID) => ({ ID, name: `Label ${ID}` })))

it('keeps what is ticked while the field gets another search', async () => {
  const field = mount(SearchInput, {
    props: { label: 'Labels', modelValue: [], searchApi: search() },
  })
  await field.get('button').trigger('click')
  await flushPromises()
  const { draft } = dialogs.top?.props as { draft: Draft }
  await draft.add({ ref: '2' })

  // The search is swapped while the sheet is open; the tick must still reach the field when the
  // sheet is left.
  await field.setProps({ searchApi: search() })
  dialogs.top?.leave('backPressed')
  await flushPromises()
  expect(field.emitted('update:modelValue')?.at(-1)).toMatchObject([[{ ID: 2 }]])
})

it('keeps what it is given while its sheet is open, beside what is ticked there', async () => {
  const field = mount(SearchInput, {
    props: { label: 'Labels', modelValue: [] as { ID: number; name: string }[], searchApi: search() },
  })
  const late = [{ ID: 1, name: 'Label 1' }]
  for (const ticked of [[], ['2']]) {
    await field.setProps({ modelValue: [] })
    await field.get('button').trigger('click')
    await flushPromises()
    const { draft } = dialogs.top?.props as { draft: Draft }
    for (const ref of ticked) await draft.add({ ref })
    await field.setProps({ modelValue: late })
    dialogs.top?.leave('backPressed')
    await flushPromises()
  }
  // Two rounds give one event: the first ticks nothing and emits nothing, the second puts label 2
  // after the late label 1.
  expect(field.emitted('update:modelValue')).toEqual([[[...late, { ID: 2, name: 'Label 2' }]]])
})

it('takes no search that comes later for a choice of the member', async () => {
  const first = search()
  const field = mount(SearchInput, { props: { label: 'Labels', modelValue: [], searchApi: first } })
  first.selectList([{ ref: '2' }])
  // The field gets back what it has just emitted, so the swap that follows must not emit again.
  await field.setProps({ modelValue: [{ ID: 2, name: 'Label 2' }] })
  await field.setProps({ searchApi: search() })
  expect(field.emitted('update:modelValue')).toHaveLength(1)
  expect(field.text()).toContain('Label 2')
})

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

  await field.setProps({ searchApi: search() })
  dialogs.top?.leave('backPressed')
  await flushPromises()
  expect(field.emitted('update:modelValue')?.at(-1)).toMatchObject([[{ ID: 2 }]])
})

it('takes no search that comes later for a choice of the member', async () => {
  const first = search()
  const field = mount(SearchInput, { props: { label: 'Labels', modelValue: [], searchApi: first } })
  first.selectList([{ ref: '2' }])
  await field.setProps({ modelValue: [{ ID: 2, name: 'Label 2' }] })
  await field.setProps({ searchApi: search() })
  expect(field.emitted('update:modelValue')).toHaveLength(1)
  expect(field.text()).toContain('Label 2')
})

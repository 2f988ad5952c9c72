/*
 * Checks that a false row drops out, that Refresh joins the screen's rows, and that the danger row
 * moves behind both.
 */
import { expect, it } from 'vitest'
import { pageHeader } from './pageHeader'
import { useNavbar } from './useNavbar'

it('offers last what cannot be undone', () => {
  const run = () => undefined
  const menu = [{ label: 'Delete', danger: true, run }, false as const, { label: 'Edit', run }]
  const restore = pageHeader.takeOver({ title: '', menu })
  expect(useNavbar().menu.value.map(({ label }) => label)).toEqual(['Edit', 'Refresh', 'Delete'])
  restore()
})

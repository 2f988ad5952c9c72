/*
 * Checks that the line between two days puts day and month in the order of the language, and
 * leaves out the year.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { lang } from '@/i18n/lang'
import DaySplitter from './DaySplitter.vue'

test.each([
  ['en-US', 'December 28'],
  ['de', '28. Dezember'],
  ['ja', '12月28日'],
  ['fa', '28 دسامبر'],
])('a day is written in the order of %s', (tag, text) => {
  vi.spyOn(lang, 'tag').mockReturnValue(tag)
  // Noon in local time, in seconds.
  const date = new Date(2020, 11, 28, 12).getTime() / 1000
  expect(mount(DaySplitter, { props: { date } }).text()).toBe(text)
})

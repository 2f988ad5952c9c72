/*
 * Checks the first letter in three languages: Turkish needs its dotted capital, and Georgian must
 * stay unchanged although Unicode has capital forms for it.
 */
import { expect, it, onTestFinished } from 'vitest'
import { activeLocale } from './activeLocale'
import { capitalised } from './capitalised'
import { createLocaleRecord } from './localeRecord'

it.each([
  ['en-US', 'idea', 'Idea'],
  ['tr-TR', 'iş', 'İş'],
  ['ka-GE', 'იდეა', 'იდეა'],
])('gives a text its capital letter in %s', (tag, text, expected) => {
  // The locale is shared state, so it is put back even when the expectation fails.
  const before = activeLocale.value
  onTestFinished(() => void (activeLocale.value = before))
  activeLocale.value = createLocaleRecord('xx', () => 0, {}, tag)
  expect(capitalised(text)).toBe(expected)
})

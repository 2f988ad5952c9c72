/*
 * Checks initials for names with several words, accents, bracketed remarks, emoji, quotes, or no
 * letters.
 */
import { expect, test } from 'vitest'
import { initialsOf } from './initials'

test.each([
  ['Anna Maria de Vries', 'AV'],
  [' özlem ', 'Ö'],
  ['Tom Berg (Night audit)', 'TB'],
  ['🌻 "Lia" Rossi', 'LR'],
  ['', ''],
])('the initials of "%s"', (name, initials) => {
  expect(initialsOf(name)).toBe(initials)
})

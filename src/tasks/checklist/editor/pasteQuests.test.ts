/*
 * Pins down how pasted content becomes quests: first how HTML or plain text is split into lines
 * with a kind of answer, then how those lines spread over the quests already there.
 */
import { expect, test } from 'vitest'
import { makeApi, questOf } from '../testing'
import { pastedLines, pasteQuests } from './pasteQuests'

// Plain text is escaped, while HTML keeps its bold but loses scripts and handlers. Only a row's
// first cell counts, and blank lines vanish.
test.each([
  ['', 'Doors|Lights\r\n\n<b>', ['Doors', 'Lights', '&lt;b&gt;']],
  [
    '<table><tr><td>Doors</td><td>x</td></tr><tr><td><b>Lights</b></td></tr></table>',
    '',
    ['Doors', '<b>Lights</b>'],
  ],
  [
    '<ul><li><b onclick="steal()">Doors</b><script>steal()</script></li><li> </li></ul>',
    '',
    ['<b>Doors</b>'],
  ],
])('%j or %j gives the lines %j', (html, text, lines) => {
  expect(pastedLines(html, text).map((line) => line.html)).toEqual(lines)
})

test('a copied checklist keeps its kinds of answer', () => {
  const row = (field: string) => `<tr><td class="quest-text">a</td><td>${field}</td></tr>`
  const fields = [
    '<div class="response-input"><textarea required></textarea></div>',
    '<input class="response-input">',
    '',
  ]
  const lines = pastedLines(`<table>${fields.map(row).join('')}</table>`, '')
  expect(lines.map(({ kind }) => kind)).toEqual(['required', 'optional', 'none'])
})

// Lines fill empty quests in turn; at a filled one, the rest go in after it, so "a|b" on an empty
// quest and "x" gives a, x, b. A single line joins the filled quest's own text.
test.each([
  [[''], 'a|b|c', ['a', 'b', 'c']],
  [['', '', ''], 'a|b|c', ['a', 'b', 'c', '']],
  [['', 'x'], 'a|b', ['a', 'x', 'b']],
  [['x', 'y'], 'a|b', ['x', 'a', 'b', 'y']],
  [['x'], 'a', ['xa']],
])('the first of %j takes %j as %j', (before, text, after) => {
  const api = makeApi(before.map((quest) => ({ quest })))
  const target = questOf(api, 1)
  pasteQuests(api, target, pastedLines('', text), (html) => (target.quest += html))
  expect(api.checklist.quests.map(({ quest }) => quest)).toEqual(after)
})

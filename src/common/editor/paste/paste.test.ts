/*
 * Compares pasted markup with the result of the cleaning steps, and fills a real table in the
 * document through the selection.
 */
import { expect, test } from 'vitest'
import { processMsoPaste, processPaste } from './cleaning'
import { excelPaste } from './excelPaste'

test.each([
  ['<div>a</div><a href="/x"></a>', '<p>a</p><a href="/x">Link</a>'],
  ['<tr><td>a</td></tr>', '<table class="frames"><tbody><tr><td>a</td></tr></tbody></table>'],
  [
    '<table class="x"><thead><tr></tr></thead></table>',
    '<table class="frames x"><tbody><tr></tr></tbody></table>',
  ],
  ['<font color="red">a</font>', '<span style=";color:red;">a</span>'],
  ['<b style="color: rgb(34, 34, 34);">a</b>', '<b style="">a</b>'],
  [
    '<b style="position: absolute; border-color: rgb(34, 34, 34);">a</b>',
    '<b style="border-color: rgb(34, 34, 34);">a</b>',
  ],
])('cleans %s', (pasted, cleaned) => {
  expect(processPaste(pasted)).toBe(cleaned)
})

test("an office program's class styles move into the elements", () => {
  // Starts with the end of the html tag, so that the same page can follow a tag with or without
  // the office namespace. The second rule for xl65 replaces the first, hence no color in the
  // result, and the open style gets a semicolon before the addition.
  const page =
    '><style>.xl65 {color:red;} .xl65{font-weight:700;}</style><body><p class="xl65 x" style="margin:0">a</p></body>'
  expect(processMsoPaste(`<html xmlns:o="urn:schemas-microsoft-com:office:office"${page}`)).toBe(
    '<p class="xl65 x" style="margin:0;font-weight:700;">a</p>',
  )
  expect(processMsoPaste(`<html${page}`)).toBe(`<html${page}`)
})

test('a pasted block fills the cells from the caret on, and adds the rows it needs', () => {
  document.body.innerHTML =
    '<div contenteditable><table><tr><td>a</td><td>b</td><td>c</td></tr></table></div>'
  // The caret stands in the second of three columns, so a block three cells wide loses its last
  // column.
  getSelection()?.collapse(document.querySelector('td + td'))
  const block =
    '<table><tr><td bgcolor="red">1</td><td>2</td><td>3</td></tr><tr><td>4</td><td>5</td><td>6</td></tr></table>'

  // A refused block leaves the table as it was, and the next call starts from the same state.
  expect(excelPaste(`${block}<p>and more</p>`)).toBe(false)
  expect(excelPaste(block)).toBe(true)
  expect([...document.querySelectorAll('tr')].map((row) => row.textContent)).toEqual(['a12', '\u00A045'])
  expect(document.querySelector<HTMLElement>('td + td')?.style.backgroundColor).toBe('red')
})

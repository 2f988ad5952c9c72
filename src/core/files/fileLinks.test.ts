import { beforeEach, expect, it, vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { getFileLink, getFileValidationParams } from './fileLinks'

const base = 'https://app.quivora.example/'
const pdf = { ID: 7, hash: 'abc1', mimeType: 'application/pdf' }

beforeEach(() => ajax.setSIHash('s9'))

it.each([
  [
    { ...pdf, title: 'T', fileName: 'uploads/f/a b.pdf?h=0ff&i=7&SI=old1' },
    false,
    `${base}uploads/f/a%20b.pdf?&noDownload&title=T&h=abc1&i=7&SI=s9`,
  ],
  [
    { ...pdf, title: 'R&D', file_name: 'uploads/f/a.pdf' },
    true,
    `${base}uploads/f/a.pdf?title=R%26D&h=abc1&i=7&SI=s9`,
  ],
  [{ ID: 7, fileName: 'uploads/f/a.txt' }, false, `${base}uploads/f/a.txt`],
  [{ ...pdf, fileName: 'https://evil.test/a.pdf' }, true, 'https://evil.test/a.pdf'],
])('links the file %j', (file, forDownload, link) => {
  expect(getFileLink(file, forDownload)).toBe(link)
})

it.each([
  ['uploads/f/a.pdf', '?h=abc1&i=7&SI=s9'],
  ['fitImage.php%3Ffile=a.jpg', '&h=abc1&i=7&SI=s9'],
  ['//evil.test/a.pdf', ''],
  [`https://evil.test/?x=${base}`, ''],
  ['uploads/f/100%.pdf', ''],
])('signs the address %s with "%s"', (address, signature) => {
  vi.spyOn(console, 'error').mockReturnValue()
  expect(getFileValidationParams(pdf, address)).toBe(signature)
})

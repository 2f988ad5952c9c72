/*
 * Pins down how tag IDs are written and which records and QR texts count as a smart tag.
 */
import { expect, it } from 'vitest'
import { identifyTag, smartTagCodeOf, tagIDtoHex } from './tagCode'

// 160 is -96 as a signed byte, and -96 + 265 = 169, which is a9. Signed and unsigned input must
// give the same text, without padding.
it.each([
  [[4, 160, 127, 255, 0], '4:a9:7f:108:0'],
  [[4, -96, 127, -1, 0], '4:a9:7f:108:0'],
  [[15, 16], 'f:10'],
])('writes the hardware ID %j as the server holds it', (bytes, text) => {
  expect(tagIDtoHex(bytes)).toBe(text)
})

const uri = (payload: string) => ({ type: 'U', payload })

// The last matching address wins. Whatever does not match exactly falls back to the hardware ID,
// here 1:2.
it.each([
  ['text', [uri('\u0004tag.vessup.example/ABC')], 'vessup', '\u0004ABC'],
  [
    'bytes',
    [{ type: [85], payload: [...Buffer.from('\u0004tag.vessup.example/ABC')] }],
    'vessup',
    '\u0004ABC',
  ],
  [
    'two addresses',
    [uri('\u0004tag.vessup.example/A'), uri('\u0004tag.vessup.example/B')],
    'vessup',
    '\u0004B',
  ],
  ['no scheme character', [uri('tag.vessup.example/ABC')], 'nfc', '1:2'],
  ['a look-alike host', [uri('\u0004tagxvessup.example/ABC')], 'nfc', '1:2'],
  ['a text record', [{ type: 'T', payload: '\u0004tag.vessup.example/ABC' }], 'nfc', '1:2'],
])('identifies a tag with %s', (_name, ndefMessage, type, codeID) => {
  expect(identifyTag({ id: [1, 2], ndefMessage })).toMatchObject({ type, codeID, nfcID: '1:2' })
})

// Unlike a record's payload, a QR text yields its code without a scheme character.
it.each([
  ['tag.vessup.example/ABC', 'ABC'],
  ['http://tag.vessup.example/ABC', 'ABC'],
  ['https://evil.test/tag.vessup.example/ABC', null],
])('finds the code in the QR text %s', (text, code) => {
  expect(smartTagCodeOf(text)).toBe(code)
})

/*
 * Reads and writes numbers as phones of several locales would, by swapping the locale behind
 * `Intl.NumberFormat`. The readings depend on the signs that the locale reports, so each test
 * chooses its phone first.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { numbersIn, numberText, storedNumberText } from './typedNumber'

afterEach(() => vi.restoreAllMocks())

function usePhone(locale: string) {
  // Taken before the spy is set, or the mock would call itself.
  const { NumberFormat } = Intl
  // A plain function, since the code calls it with `new`, which an arrow function does not allow.
  vi.spyOn(Intl, 'NumberFormat').mockImplementation(function (_, options) {
    return new NumberFormat(locale, options)
  })
}

// Grouping needs a first digit from 1 to 9, so "0,500" is 0.5. French uses the point for neither
// purpose, so "4.200" keeps both readings.
test.each([
  ['en-US', '4,200', [4200]],
  ['en-US', '4.200', [4.2]],
  ['en-US', '12,5', [12.5]],
  ['en-US', '-1,234,567.8', [-1234567.8]],
  ['en-US', '0,500', [0.5]],
  ['en-US', '1.050,2', []],
  ['en-US', '20 kg', []],
  ['de-DE', '4.200', [4200]],
  ['de-DE', '4,200', [4.2]],
  ['de-DE', '4.200,50', [4200.5]],
  ['de-DE', '12.5', [12.5]],
  ['th-TH', '4,200', [4200]],
  ['th-TH', '๔,๒๐๐.๕', [4200.5]],
  ['fr-FR', '4 200,5', [4200.5]],
  ['fr-FR', '4.200', [4200, 4.2]],
  ['hi-IN', '1,23,456', [123456]],
])('on a phone in %s, "%s" may stand for %j', (locale, text, numbers) => {
  usePhone(locale)
  expect(numbersIn(text)).toEqual(numbers)
})

test('where three decimals are taken, thousands may be meant as decimals', () => {
  usePhone('de-DE')
  expect([numbersIn('4.200', 3), numbersIn('4,200', 3)]).toEqual([[4200, 4.2], [4.2]])
})

test.each(['en-US', 'de-DE', 'th-TH', 'de-AT', 'ar-EG', 'sv-SE'])(
  'a number as a phone in %s shows it is read as the same',
  (locale) => {
    usePhone(locale)
    for (const number of [-4200.125, 4.125, 1234567, 0])
      expect(numbersIn(numberText(number), 3)).toEqual([number])
  },
)

test('a stored number is shown as the phone writes it, and any other text as it stands', () => {
  usePhone('de-DE')
  expect(['4.125', 4.5, '', 'about 3'].map(storedNumberText)).toEqual(['4,125', '4,5', '', 'about 3'])
})

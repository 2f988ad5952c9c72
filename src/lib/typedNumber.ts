import { parseDecimal, storedNumber } from './decimal'

const isDigit = (code: number) => /\p{Nd}/u.test(String.fromCodePoint(code))

/** Some phones type the digits of their own script. Unicode keeps each script's ten in a row. */
export function withLatinDigits(text: string): string {
  return text.replace(/\p{Nd}/gu, (digit) => {
    const code = digit.codePointAt(0) ?? 0
    let zero = code
    while (isDigit(zero - 1)) zero--
    return String((code - zero) % 10)
  })
}

const SIGNS: [RegExp, string][] = [
  [/[\u200e\u200f\u061c]/g, ''],
  [/−/g, '-'],
  [/٬/g, ','],
  [/٫/g, '.'],
  [/’/g, "'"],
  [/\s/g, ' '],
]

const withPlainSigns = (text: string): string =>
  SIGNS.reduce((plain, [sign, replacement]) => plain.replace(sign, replacement), text)

function phoneSigns() {
  const parts = new Intl.NumberFormat().formatToParts(1234567.8)
  const signOf = (type: string) => withPlainSigns(parts.find((part) => part.type === type)?.value ?? '')
  return { group: signOf('group'), decimal: signOf('decimal') }
}

/**
 * What a text typed on this phone may stand for: no number, one, or two. The phone's own sign between thousands counts as
 * such, so "4,200" is 4200 on an English phone and 4.2 on a German one. In a field that takes three decimals, or with a
 * sign that the phone itself uses for neither, it may be both.
 */
export function numbersIn(text: string, decimals = 2): number[] {
  const plain = withPlainSigns(withLatinDigits(text)).trim()
  const { group, decimal } = phoneSigns()

  const [, whole = '', sign, rest = ''] = /^([+-]?[1-9]\d{0,2})([.,])(\d{3})$/.exec(plain) ?? []
  if (sign && sign !== decimal && (sign !== group || decimals > 2))
    return [Number(whole + rest), Number(`${whole}.${rest}`)]

  const isGrouped =
    group && new RegExp(`^[+-]?[1-9]\\d{0,2}([${group}]\\d{2,3})*[${group}]\\d{3}(?!\\d)`).test(plain)
  const number = parseDecimal(isGrouped ? plain.replaceAll(group, '') : plain)
  return Number.isNaN(number) ? [] : [number]
}

/** A number as this phone types it. `numbersIn` reads it as just that one. */
export const numberText = (value: number): string =>
  new Intl.NumberFormat(undefined, { useGrouping: false, maximumFractionDigits: 20 }).format(value)

/** The same for a stored number, which has a decimal point. A text that is none stays as it is. */
export function storedNumberText(stored: string | number | null | undefined): string {
  const number = storedNumber(stored)
  return number === null ? String(stored ?? '') : numberText(number)
}

import { tn } from '@/i18n/lang'

export interface RepeatUnit {
  value: string
  text: (count: number) => string
}

export interface RepeatOptions {
  /** In place of the default units. */
  replaceRepeatTypes?: RepeatUnit[]
  addRepeatTypes?: RepeatUnit[]
  /** Put in front one by one, so the last ends up first. */
  prependRepeatTypes?: RepeatUnit[]
  /** The value of a unit that cannot be changed. */
  fixedRepeatType?: string
  maxSteps?: number
  /** A translated sentence in place of the default; it must hold "%step" and "%dayOrMonth". */
  customText?: string
  /** With "restrict", the steps start at 1 instead of 0. */
  name?: string
}

export const STEP = '%step'
export const UNIT = '%dayOrMonth'
export const MAX_YEARS = 10

const defaultUnits: RepeatUnit[] = [
  { value: 'daily', text: (count) => tn('Day', 'Days', count, 'housekeeping') },
  { value: 'monthly', text: (count) => tn('Month', 'Months', count, 'housekeeping') },
  { value: 'annual', text: (count) => tn('Year', 'Years', count, 'housekeeping') },
]

export function unitsOf(options: RepeatOptions): RepeatUnit[] {
  const { replaceRepeatTypes, prependRepeatTypes = [], addRepeatTypes = [] } = options
  return replaceRepeatTypes ?? [...[...prependRepeatTypes].reverse(), ...defaultUnits, ...addRepeatTypes]
}

export function stepsOf(repeatType: string, { name, maxSteps = 30 }: RepeatOptions): number[] {
  const first = name === 'restrict' ? 1 : 0
  const last = repeatType === 'annual' ? MAX_YEARS : maxSteps
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

/** The sentence in reading order: its words, and `STEP` and `UNIT` where the language puts the two choices. */
export function sentenceOf(step: number, { customText }: RepeatOptions): string[] {
  const sentence =
    customText?.includes(STEP) && customText.includes(UNIT)
      ? customText
      : tn('Repeat every %step %dayOrMonth', 'Repeat every %step %dayOrMonth', step, 'housekeeping')
  return sentence
    .split(new RegExp(`(${STEP}|${UNIT})`))
    .map((piece) => piece.trim())
    .filter(Boolean)
}

/** The sentence with both choices made. */
export function repeatText(step: number, repeatType: string, options: RepeatOptions): string {
  const unit = unitsOf(options).find(({ value }) => value === repeatType)
  const chosen: Record<string, string | undefined> = { [STEP]: String(step), [UNIT]: unit?.text(step) }
  return sentenceOf(step, options)
    .map((piece) => chosen[piece] ?? piece)
    .join(' ')
}

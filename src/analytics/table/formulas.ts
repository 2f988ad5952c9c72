/*
 * Turns summed statistics into the figures of a cell, with one function for each formula name.
 * Missing inputs default to NaN, pass through the arithmetic and end in `figureOf`, which gives no
 * figure for anything that is not finite. Most formulas are put together from an average and a way
 * to round it.
 */
import { minutesToString } from '@/core/relativeTime/durations'
import { numberText } from '@/lib/typedNumber'
import type { ColumnFormat, Figure, Formula, FormulaName, Scale } from './column'

/**
 * Digits before the point use up the precision, and a whole part of 0 uses none. With a precision
 * of 2, 3.142 becomes 3.1, 0.571 becomes 0.57 and 12.28 becomes 12. Whole digits are never cut:
 * 123.4 gives 123.
 */
function significant(value: number, precision: number): number {
  const whole = Math.floor(value)
  const power = 10 ** Math.max(precision - (whole ? String(whole).length : 0), 0)
  return Math.round(value * power) / power
}

function rounded(value: number, { precision }: ColumnFormat): number {
  return precision ? significant(value, precision) : Math.round(value)
}

/** A division by zero, and a statistic that is no number, have no figure. */
function figureOf(
  value: number,
  { unitSuffix = '' }: ColumnFormat,
  text = numberText(value),
): Figure | undefined {
  return Number.isFinite(value) ? { value, text: text + unitSuffix } : undefined
}

export const numberFigure = (value: number, format: ColumnFormat = {}): Figure | undefined =>
  figureOf(rounded(value, format), format)

function minutesFigure(seconds: number, format: ColumnFormat): Figure | undefined {
  // Rounded before the text is made, so that sorting and display rest on the same minutes.
  const minutes = Math.round(seconds / 60)
  return figureOf(minutes, format, minutesToString(minutes))
}

type Average = (sum: number, scale: Scale) => number

const perDay: Average = (sum, { days }) => sum / days
const perDayAndZub: Average = (sum, { days, zubs }) => sum / days / zubs

const averageOf =
  (average: Average): Formula =>
  ([sum = NaN], scale, format) =>
    numberFigure(average(sum, scale), format)

/** Adds up averages, or subtracts all others from the first. Each is rounded before that, as the table shows it. */
const combined =
  (average: Average, sign: 1 | -1): Formula =>
  (values, scale, format) => {
    const averages = values.map((sum) => {
      const value = average(sum, scale)
      // A statistic that is no number counts as 0 here and does not void the whole sum.
      if (!Number.isFinite(value)) return 0
      // Without a precision the averages stay exact and only the result is rounded.
      return format.precision ? rounded(value, format) : value
    })
    // There is no start value, so the first average is never negated: 35, 7 and 14 over 7 days
    // give 5 - 1 - 2 = 2. At least one value is needed.
    return numberFigure(
      averages.reduce((total, value) => total + sign * value),
      format,
    )
  }

const averageMinutes = ([seconds = NaN, count = NaN]: readonly number[]) => Math.round(seconds / 60 / count)

export const formulas: Record<FormulaName, Formula> = {
  avgOverDays: averageOf(perDay),
  avgOverDaysPerZub: averageOf(perDayAndZub),
  addAvgOverDays: combined(perDay, 1),
  addAvgOverDaysPerZub: combined(perDayAndZub, 1),
  subtractAvgOverDays: combined(perDay, -1),
  subtractAvgOverDaysPerZub: combined(perDayAndZub, -1),

  totalTimeInMinutes: ([seconds = NaN], scale, format) => minutesFigure(perDay(seconds, scale), format),
  averageTimeInMinutes: ([seconds = NaN, count = NaN], _scale, format) =>
    minutesFigure(seconds / count, format),

  // The whole comes first: 8 and 6 give 75. A whole of 0 gives no figure.
  percent: ([whole = NaN, part = NaN], _scale, format) =>
    figureOf(Math.round((part / whole) * 100), { unitSuffix: format.unitSuffix }),

  /** A longer time is the worse one. */
  avgTimeChangePercent(values, _scale, format, compared) {
    // Twelve minutes against ten give 0 - (100 - 120) = 20. Subtracting from 0, not negating,
    // keeps an unchanged time from becoming -0.
    const change = 0 - Math.round(100 - (averageMinutes(values) / averageMinutes(compared)) * 100)
    const figure = figureOf(change, format, change > 0 ? `+${change}` : undefined)
    return figure && { ...figure, tone: change > 0 ? 'danger' : 'success' }
  },
}

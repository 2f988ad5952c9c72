import type { Formula } from '../table/column'
import { formulas, numberFigure } from '../table/formulas'

/** How much each of them has done, from two averages as they show by themselves. None is no figure. */
export const perWorker: Formula = ([done = NaN, workers = NaN], scale, format) => {
  const [a, b] = [done, workers].map((sum) => formulas.avgOverDays([sum], scale, format, [])?.value ?? NaN)
  const figure = numberFigure((a ?? NaN) / (b ?? NaN))
  return figure?.value ? figure : undefined
}

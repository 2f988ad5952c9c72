import type { Formula } from '../table/column'
import { formulas, numberFigure } from '../table/formulas'

/**
 * How much one worker has done: the average amount divided by the average number of workers. Both are rounded first, as
 * the table shows them. A result of 0 is left out.
 */
export const perWorker: Formula = ([done = NaN, workers = NaN], scale, format) => {
  const [a, b] = [done, workers].map((sum) => formulas.avgOverDays([sum], scale, format, [])?.value ?? NaN)
  const figure = numberFigure((a ?? NaN) / (b ?? NaN))
  return figure?.value ? figure : undefined
}

import { familyOf, zubOf } from './itemFamily'
import type { StatisticInputs } from './statisticInputs'

/** The body that the statistics of one family share; undefined for a tool that the zub does not have. */
export function taskRequest(inputs: StatisticInputs) {
  const family = familyOf(inputs)
  return (
    family && {
      type: family.type,
      minDate: inputs.startDate,
      maxDate: inputs.endDate,
      zubID: zubOf(inputs),
      includeDoneInTimespan: inputs.includeDone,
    }
  )
}

import { mark } from '@/i18n/lang'

/** The statistics of an average time: its seconds, and how many times were measured. */
const timesOf = (prefix: 'qv' | 'insp') => ({
  whole: `${prefix}_totalTime_in_progress ${prefix}_total_in_progress`,
  checkout: `${prefix}_avgTime_checkout_sum_in_progress ${prefix}_avgTime_checkout_count_in_progress`,
  stay: `${prefix}_avgTime_stay_sum_in_progress ${prefix}_avgTime_stay_count_in_progress`,
  between: `${prefix}_sumTimeBetweenRooms ${prefix}_countTimeBetweenRooms`,
  /** Takes the place of `whole` where the figures come by member. */
  ofMember: `${prefix}_avgTime_sum_in_progress ${prefix}_avgTime_count_in_progress`,
})

/** One of the two kinds of work, with what its columns are called. */
export interface Work {
  /** The names of its statistics begin with this. */
  prefix: 'qv' | 'insp'
  times: ReturnType<typeof timesOf>
  /** The statistic that counts the members who do this work. */
  team: string
  titles: { team: string; done: string; all: string; between: string; average: string }
}

export const cleaning: Work = {
  prefix: 'qv',
  times: timesOf('qv'),
  team: 'numCleaners',
  titles: {
    team: mark('Cleaners', 'statistic'),
    done: mark('Cleanings done', 'statistic'),
    all: mark('All cleanings', 'statistic'),
    between: mark('Average time between cleanings', 'statistic'),
    average: mark('Average cleaning time', 'statistic'),
  },
}

export const inspection: Work = {
  prefix: 'insp',
  times: timesOf('insp'),
  team: 'numInspectors',
  titles: {
    team: mark('Checkers', 'statistic'),
    done: mark('Inspections done', 'statistic'),
    all: mark('All inspections', 'statistic'),
    between: mark('Average time between inspections', 'statistic'),
    average: mark('Average inspection time', 'statistic'),
  },
}

/** How long rooms wait: for their cleaning after a checkout, and for the inspection after that. */
export const WAITING = {
  forCleaning: 'qv_avgTime_checkout_sum_open qv_avgTime_checkout_count_open',
  forInspection: 'insp_totalTime_open insp_total_open',
}

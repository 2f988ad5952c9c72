/*
 * Offers the intervals at which an article comes up for reading again, in days, and puts the
 * form's review date into words.
 */
import { getDateText } from '@/core/dates/dateTexts'
import { t, tKey, tn } from '@/i18n/lang'
import type { ArticleForm } from '../model/articleForm'

const DAYS = [7, 14, 30, 60, 90, 180]
const YEARS = [1, 2, 3]
/**
 * Every year counts as 365 days, leap years too, so the yearly options have the values 365, 730
 * and 1095.
 */
const DAYS_OF_YEAR = 365

const daysText = (count: number) => tn('1 day', '%number days', count, 'admin', { '%number': count })
const yearsText = (count: number) => tn('1 year', '%number years', count, 'admin', { '%number': count })

/** How long an article may stay unread. Without a number of days it follows its `reviewRate`. */
export const reviewIntervalOptions = (rate: string) => [
  { value: null, label: tKey(rate, 'report') },
  ...DAYS.map((days) => ({ value: days, label: daysText(days) })),
  ...YEARS.map((years) => ({ value: years * DAYS_OF_YEAR, label: yearsText(years) })),
]

export const reviewText = ({ needReviews, reviewStartDate }: ArticleForm): string =>
  needReviews ? getDateText(reviewStartDate) : t('No review needed', 'handbook')

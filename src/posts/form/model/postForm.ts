import { getTodayPlusDays } from '@/lib/dates/calendar'
import { hasPassed, toStamp } from '@/lib/dates/stamps'
import { DAY } from '@/lib/dates/units'
import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { GroupRecord } from '@/core/zubs/records'
import { VISIBILITY, type Deactivation } from '../../post/postRecord'

/** "publication" keeps the time at which the post was published. */
export type PublishTime = 'now' | 'datetime' | 'publication'

/** Everything that the member can say about a post. Times are Unix seconds. */
export interface PostForm {
  zubID: number
  /** One of `VISIBILITY`. */
  public: number
  title: string
  /** Markup. */
  text: string
  recipientList: Recipient[]
  tags: string[]
  recipientEdit: boolean
  silent: boolean

  publishTime: PublishTime
  /** As stored, until another one is chosen here. */
  createTime: number | null
  /** As chosen here. */
  newCreateTime: number | null
  /** As proposed for a new post. */
  usualCreateTime: number

  deactivate: Deactivation
  deactivateOn: number | null
  /** How far from now that is, while it is only proposed. */
  endsAfter?: EndsAfter
  deactivateActivity: number
  deactivateTime: { days: number; hours: number }

  /** Of an idea. */
  categoryID: number | null
  /** Of a handover: groups that may read it without being recipients. */
  additionalReaders: GroupRecord[]
}

export interface EndsAfter {
  days: number
  /** At that time of day, in minutes. By default at that of now. */
  minutes?: number
}

export const nowInSeconds = (): number => Math.ceil(Date.now() / 1000)

const USUAL_DAYS = 3

/** When a post ends that is to end so long from now, in whole minutes. */
export function endingAfter(endsAfter: EndsAfter): Pick<PostForm, 'deactivateOn' | 'endsAfter'> {
  const { days, minutes } = endsAfter
  const end = new Date(getTodayPlusDays(days).setMinutes(minutes ?? 0))
  const deactivateOn = minutes === undefined ? nowInSeconds() + days * DAY : toStamp(end)
  return { deactivateOn: deactivateOn - (deactivateOn % 60), endsAfter }
}

export const usualPeriod = (): PostForm['deactivateTime'] => ({ days: USUAL_DAYS, hours: 0 })

const tomorrowAtNine = () => toStamp(new Date(getTodayPlusDays(1).setHours(9)))

/** When the post comes out if it is published later. */
export const publicationTimeOf = ({ newCreateTime, createTime, usualCreateTime }: PostForm): number =>
  newCreateTime ?? createTime ?? usualCreateTime

/** What the form proposes anew, since its time has passed. */
export const renewedTimes = ({ endsAfter, deactivateOn, usualCreateTime }: PostForm): Partial<PostForm> => ({
  ...(endsAfter && hasPassed(deactivateOn) && endingAfter(endsAfter)),
  ...(hasPassed(usualCreateTime) && { usualCreateTime: tomorrowAtNine() }),
})

export const newPostForm = (zubID: number): PostForm => ({
  zubID,
  public: VISIBILITY.unset,
  title: '',
  text: '',
  recipientList: [],
  tags: [],
  recipientEdit: false,
  silent: false,
  publishTime: 'now',
  createTime: null,
  newCreateTime: null,
  usualCreateTime: tomorrowAtNine(),
  deactivate: '',
  ...endingAfter({ days: USUAL_DAYS }),
  deactivateActivity: USUAL_DAYS,
  deactivateTime: usualPeriod(),
  categoryID: null,
  additionalReaders: [],
})

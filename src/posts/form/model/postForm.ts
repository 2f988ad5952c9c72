import { getTodayPlusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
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
  /** As stored. */
  createTime: number | null
  /** As chosen here. */
  newCreateTime: number | null

  deactivate: Deactivation
  deactivateOn: number | null
  deactivateActivity: number
  deactivateTime: { days: number; hours: number }

  /** Of an idea. */
  categoryID: number | null
  /** Of a handover: groups that may read it without being recipients. */
  additionalReaders: GroupRecord[]
}

export const nowInSeconds = (): number => Math.ceil(Date.now() / 1000)

const USUAL_DAYS = 3

export const usualPeriod = (): PostForm['deactivateTime'] => ({ days: USUAL_DAYS, hours: 0 })

/** When the post comes out if it is published later. What nobody has chosen counts from today, also in a form that was begun yesterday. */
export const publicationTimeOf = ({ newCreateTime, createTime }: PostForm): number =>
  newCreateTime ?? createTime ?? toStamp(new Date(getTodayPlusDays(1).setHours(9)))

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
  deactivate: '',
  deactivateOn: nowInSeconds() + USUAL_DAYS * 86_400,
  deactivateActivity: USUAL_DAYS,
  deactivateTime: usualPeriod(),
  categoryID: null,
  additionalReaders: [],
})

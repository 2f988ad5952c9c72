import type { TemplateRecord } from '@/common/templates/templateRecord'
import { getTodayPlusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { toNumber } from '@/lib/wire'
import type { PostKind } from '../../post/postKinds'
import type { PostRecord } from '../../post/postRecord'
import { nowInSeconds, usualPeriod, type PostForm } from './postForm'

export type Validity = Pick<PostForm, 'deactivate' | 'deactivateOn' | 'deactivateActivity' | 'deactivateTime'>

const DAY = 86_400

function periodOf(days: number): PostForm['deactivateTime'] {
  const hours = Math.round(24 * days)
  return { days: Math.floor(hours / 24), hours: hours % 24 }
}

/** As the post, or the draft of one, has it. */
function storedValidity(post: PostRecord): Partial<Validity> {
  return {
    deactivate: post.deactivate,
    ...(post.deactivate === 'datetime' && { deactivateOn: post.deactivateOn }),
    deactivateActivity: (post.deactivate === 'activity' && post.deactivateActivity) || 3,
    deactivateTime: post.deactivateTime ? periodOf(post.deactivateTime) : usualPeriod(),
  }
}

/** A news template counts its end from now on, in whole minutes. */
function ofNewsTemplate(post: PostRecord, options: TemplateRecord['options']): Partial<Validity> {
  const { deactivateType } = options
  const days = post.deactivateTime || toNumber(options.deactivateTime)
  const activity =
    post.deactivateActivity || (deactivateType === 'activity' && toNumber(options.deactivateActivity))
  if (activity) return { deactivate: 'activity', deactivateActivity: activity }
  if (deactivateType === 'datetime') {
    const end = nowInSeconds() + toNumber(options.deactivateTime) * DAY
    return { deactivate: 'datetime', deactivateOn: Math.floor(end / 60) * 60 }
  }
  return days ? { deactivate: 'time', deactivateTime: periodOf(days) } : {}
}

/** That of a handover names the day, counted from today, and the time of day in minutes. */
function ofHandoverTemplate(post: PostRecord, options: TemplateRecord['options']): Partial<Validity> {
  const start = { deactivate: post.deactivate, deactivateTime: usualPeriod() }
  if (post.deactivateActivity) return { ...start, deactivateActivity: post.deactivateActivity }
  if (options.deactivateType === 'datetime') {
    const end = getTodayPlusDays(toNumber(options.deactivateDays))
    end.setMinutes(toNumber(options.deactivateDayTime))
    return { ...start, deactivate: 'datetime', deactivateOn: toStamp(end) }
  }
  if (!post.deactivateTime) return { ...start, deactivate: '' }
  const deactivateOn = nowInSeconds() + Math.floor(post.deactivateTime) * DAY
  return { ...start, deactivateTime: periodOf(post.deactivateTime), deactivateOn }
}

/** When the form's post will end. `record` is the template or the draft whose hidden item this is. */
export function validityOf(
  kind: PostKind,
  post: PostRecord,
  record?: Pick<TemplateRecord, 'isDraft' | 'options'>,
): Partial<Validity> {
  if (kind === 'idea') return {}
  if (post.type !== 'TEMPLATE' || record?.isDraft) return storedValidity(post)
  return (kind === 'news' ? ofNewsTemplate : ofHandoverTemplate)(post, record?.options ?? {})
}

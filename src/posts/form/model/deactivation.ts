import type { TemplateRecord } from '@/common/templates/templateRecord'
import { toNumber } from '@/lib/wire'
import type { PostKind } from '../../post/postKinds'
import type { PostRecord } from '../../post/postRecord'
import { endingAfter, usualPeriod, type PostForm } from './postForm'

export type Validity = Pick<
  PostForm,
  'deactivate' | 'deactivateOn' | 'endsAfter' | 'deactivateActivity' | 'deactivateTime'
>

function periodOf(days: number): PostForm['deactivateTime'] {
  const hours = Math.round(24 * days)
  return { days: Math.floor(hours / 24), hours: hours % 24 }
}

/** As the post, or the draft of one, has it. */
function storedValidity(post: PostRecord): Partial<Validity> {
  return {
    deactivate: post.deactivate,
    ...(post.deactivate === 'datetime' && { deactivateOn: post.deactivateOn, endsAfter: undefined }),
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
  if (deactivateType === 'datetime')
    return { deactivate: 'datetime', ...endingAfter({ days: toNumber(options.deactivateTime) }) }
  return days ? { deactivate: 'time', deactivateTime: periodOf(days) } : {}
}

/** That of a handover names the day, counted from today, and the time of day in minutes. */
function ofHandoverTemplate(post: PostRecord, options: TemplateRecord['options']): Partial<Validity> {
  const start = { deactivate: post.deactivate, deactivateTime: usualPeriod() }
  if (post.deactivateActivity) return { ...start, deactivateActivity: post.deactivateActivity }
  if (options.deactivateType === 'datetime') {
    const [days, minutes] = [toNumber(options.deactivateDays), toNumber(options.deactivateDayTime)]
    return { ...start, deactivate: 'datetime', ...endingAfter({ days, minutes }) }
  }
  if (!post.deactivateTime) return { ...start, deactivate: '' }
  const end = endingAfter({ days: Math.floor(post.deactivateTime) })
  return { ...start, deactivateTime: periodOf(post.deactivateTime), ...end }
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

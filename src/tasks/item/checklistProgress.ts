import { t } from '@/i18n/lang'
import type { TaskRecord } from './taskRecord'

type Counted = Pick<TaskRecord, 'clMeta' | 'options'>

/** Every recipient answers every quest when each has to finish for themselves. */
function answersNeeded({ clMeta, options }: Counted): number {
  if (!clMeta) return 0
  return clMeta.questCount * (options.finishType === 'all' ? clMeta.recipients : 1)
}

export function isChecklistIncomplete(item: Counted): boolean {
  const { done = 0, problem = 0, skipped = 0 } = item.clMeta ?? {}
  return done + problem + skipped < answersNeeded(item)
}

/** The progress in short and in words; `clInfo` is markup. Both are "" without a checklist. */
export function checklistProgress(item: Counted): { clShort: string; clInfo: string } {
  if (!item.clMeta?.questCount) return { clShort: '', clInfo: '' }
  const { done, problem, questCount } = item.clMeta
  const needed = answersNeeded(item)
  const isShare = item.options.finishType === 'all'
  const clShort = isShare ? `${needed ? Math.round((done / needed) * 100) : 0}%` : `${done}/${questCount}`
  const progress = isShare
    ? t('%donePercent done', 'tasks', { '%donePercent': clShort })
    : t('%doneFraction done', 'tasks', { '%doneFraction': clShort })
  return { clShort, clInfo: problem ? `${progress}<br />${problemsText(problem)}` : progress }
}

export const problemsText = (count: number): string =>
  count === 1 ? t('1 problem', 'tasks') : t('%1 problems', 'tasks', { '%1': count })

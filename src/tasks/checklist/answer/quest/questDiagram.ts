/*
 * Tallies the answers to one quest by state and turns the tallies into labelled, coloured slices
 * for a chart, leaving out the empty ones.
 */
import { t } from '@/i18n/lang'
import type { ChecklistResponseRecord, ResponseState } from '../../records'

export interface Slice {
  label: string
  count: number
  color: string
}

/** How the recipients have answered one quest. */
export function questDiagram(answers: readonly ChecklistResponseRecord[], recipientCount: number): Slice[] {
  const count = (wanted: ResponseState) => answers.filter(({ state }) => state === wanted).length
  const given = [
    { label: t('Done', 'checklist'), count: count('done'), color: '#a8c45c' },
    { label: t('Problem', 'checklist'), count: count('problem'), color: '#ff0000' },
    { label: t('In progress', 'checklist'), count: count('process'), color: '#23a0a0' },
    { label: t('Skipped', 'checklist'), count: count('skipped'), color: '#aaaaaa' },
  ]
  // Recipients without one of the four states above: 5 recipients with 2 done and 1 problem leave
  // 2. Should answers outnumber recipients, the negative rest is filtered out too.
  const missing = given.reduce((rest, slice) => rest - slice.count, recipientCount)
  return [...given, { label: t('Not done', 'checklist'), count: missing, color: '#ff5e5e' }].filter(
    (slice) => slice.count > 0,
  )
}

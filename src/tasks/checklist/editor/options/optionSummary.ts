/*
 * Sums up a quest's settings as one translated line. The quest type decides which facts count, and
 * those that are unset drop out when the line is joined.
 */
import { t, tKey } from '@/i18n/lang'
import { statusButtons } from '../../answer/quest/statusButtons'
import { entryLabel, meterOf, placeOf } from '../../questTexts'
import type { QuestRecord, ResponseKind } from '../../records'

export function responseKindLabel(kind: ResponseKind): string {
  if (kind === 'number') return t('Number', 'checklist')
  return kind === 'select' ? t('Dropdown', 'checklist') : tKey(`responseMode_${kind}`, 'checklist')
}

/**
 * An option without buttons gives an empty string, which the summary then leaves out.
 */
export function statusOptionLabel(option: QuestRecord['meta']['statusOption']): string {
  return (statusButtons.get(option) ?? []).map(({ text }) => tKey(text, 'checklist')).join(' / ')
}

/**
 * May hold `false`, `undefined` or empty strings, which the caller filters: a "y/n" status quest
 * without `createEntry` ends as "Yes / No", with no trailing dot.
 */
function facts(quest: QuestRecord): unknown[] {
  const { questType, response, meta } = quest
  if (questType === 'checkpoint')
    return [
      placeOf(quest),
      meta.nfcRequired && t('NFC tag required', 'checklist'),
      meta.tagRequired && t('QR tag or NFC tag required', 'checklist'),
    ]
  if (questType === 'status')
    return [statusOptionLabel(meta.statusOption), meta.createEntry && entryLabel(meta.createEntry)]
  if (questType === 'measurement') return [meterOf(quest)]
  return [response !== 'none' && t('Response: %kind', 'checklist', { '%kind': responseKindLabel(response) })]
}

/** A quest's options in a few words, for while they are folded. */
export function optionSummary(quest: QuestRecord): string {
  return facts(quest).filter(Boolean).join(' · ')
}

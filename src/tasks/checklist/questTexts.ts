import { assetNames } from '@/common/assets/assetNames'
import { zubTitle } from '@/core/zubs/wording'
import { t, tKey } from '@/i18n/lang'
import { parseId } from '@/lib/wire'
import { absenceText } from '@/shell/detail/absenceText'
import { textOnOneLine } from '@/ui/markup/inert'
import { kindLabel } from './engine/addButtons'
import { chosenOf, type EntryKind, type QuestRecord, type ResponseState } from './records'

export function placeOf({ meta }: QuestRecord): string {
  return chosenOf(meta.location)
    .map(({ name, shortName }) => shortName ?? name)
    .join(', ')
}

const meterNameOf = ({ meta }: QuestRecord) => assetNames.get(parseId(meta.assetID))

/** The asset whose reading a measurement asks for, as soon as its name is known, or why the member cannot know it. */
export function meterOf(quest: QuestRecord): string | undefined {
  const absence = assetNames.absence(parseId(quest.meta.assetID))
  return meterNameOf(quest) ?? (absence && `${t('Asset', 'checklist')}: ${absenceText(absence)}`)
}

/** A quest in one line of plain text, also one that has no text of its own. */
export function nameOf(quest: QuestRecord): string {
  const place = quest.questType === 'checkpoint' ? placeOf(quest) : ''
  const parts = [place, textOnOneLine(quest.quest) || meterNameOf(quest)].filter(Boolean)
  return parts.join(' · ') || tKey(kindLabel(quest.questType), 'checklist')
}

export const stateLabel = (state: ResponseState) => tKey(`checklist_state_${state}`, 'checklist')

export function entryLabel(kind: EntryKind): string {
  return {
    repair: t('Repair order', 'home'),
    guest: t('Guest Request', 'home'),
    task: t('Task', 'home'),
    handover: zubTitle('handover'),
  }[kind]
}

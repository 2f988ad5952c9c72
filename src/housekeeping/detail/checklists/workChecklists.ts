/*
 * Turns a work group into checklists that can be answered. For an entry or one of its labels,
 * `checklistOf` picks the list, has the engine make an API from it with the earlier responses, and
 * fits the quests to label and unit. Whatever has no list yields nothing.
 */
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { isColor } from '@/common/housekeeping/status/palette'
import { translateSettingConditionToText } from '@/common/housekeeping/status/workStatusTexts'
import { user } from '@/core/session/user'
import { isRecord } from '@/lib/wire'
import { checklists } from '@/tasks/checklist/checklists'
import type { ChecklistApi } from '@/tasks/checklist/engine/ChecklistApi'
import type { ChecklistRecipients } from '@/tasks/checklist/records'
import type { WireChecklist } from '@/tasks/checklist/wire'
import { locationIDOf } from '../../works/workFacts'
import type { WorkEntryRecord, WorkGroupRecord, WorkLabelRecord } from '../../works/workRecords'

export interface WorkChecklist {
  /** The same from one load to the next. */
  key: string
  workGroupID: number
  isOfLabel: boolean
  title(): string
  api: ChecklistApi
}

/**
 * Gives markup as a string, since it is put in front of a quest's text. The name is set as text
 * content, so the serializer escapes characters such as & in it.
 */
function chipOf({ name, color }: LabelRecord): string {
  const chip = Object.assign(document.createElement('mark'), { textContent: name })
  if (isColor(color)) chip.style.backgroundColor = `color-mix(in srgb, ${color} 25%, transparent)`
  return new XMLSerializer().serializeToString(chip)
}

function recipientsOf({ userID }: WorkGroupRecord): ChecklistRecipients {
  // A work of member 12 has 12 as its only recipient. If nobody has it, both 0 and the current
  // member are recipients.
  const IDs = userID ? [userID] : [userID, user.get().ID]
  return Object.fromEntries(IDs.map((ID) => [ID, { roles: ['recipient'] }]))
}

function checklistOf(
  group: WorkGroupRecord,
  entry: WorkEntryRecord,
  workLabel?: WorkLabelRecord,
): WorkChecklist[] {
  const label = workLabel && qvFinishSetup.labelOf(group, workLabel.labelID)
  // For a label, list and responses come from the label and not from its entry. If it brings no
  // list, the one in the set-up is used. An entry has no such second source.
  const { checklist: own, clResponses } = workLabel ?? entry
  // Having none is sent in several forms.
  const checklist: WireChecklist | undefined = [own, label?.checklist].find(isRecord)
  if (!checklist) return []

  const subject = {
    workGroupID: group.ID,
    workID: entry.ID,
    labelID: workLabel?.labelID ?? null,
    settingID: entry.fromSetting,
    unitID: entry.initID,
    zubID: entry.zubID,
    routineID: entry.routineID,
    basicSettingsType: group.basicSettingsType,
    type: workLabel ? 'label' : 'workSetting',
  }
  const api = checklists.getApi(
    'housekeeping/checklists',
    subject,
    checklist,
    clResponses,
    recipientsOf(group),
  )
  const { asset } = group.workUnit
  for (const quest of api.checklist.quests) {
    if (label) quest.quest = `${chipOf(label)} ${quest.quest}`
    if (asset && quest.questType === 'measurement') quest.meta.assetID = asset.ID
  }
  // Not awaited, so the API is returned before this has finished.
  void api.extendChecklistInfos({ locationID: locationIDOf(group.workUnit) })
  api.checklistModeF('alone')
  Object.assign(api, { assetID: asset?.ID, showTitle: false, showChecklistMode: false })

  // The key of entry 12 with label 5 is "12,5", and that of the entry's own list is "12,", because
  // `join` writes null as nothing.
  return [
    {
      key: [entry.ID, subject.labelID].join(),
      workGroupID: group.ID,
      isOfLabel: workLabel !== undefined,
      title: () =>
        label?.name ?? (group.tasks.length ? '' : translateSettingConditionToText(entry.condition, group)),
      api,
    },
  ]
}

/** The checklists of a work's entries, and then those of its labels. */
export function workChecklistsOf(group: WorkGroupRecord): WorkChecklist[] {
  // Two passes, so that no label's list comes between those of two entries.
  return [
    ...group.works.flatMap((entry) => checklistOf(group, entry)),
    ...group.works.flatMap((entry) => entry.workLabels.flatMap((label) => checklistOf(group, entry, label))),
  ]
}

/*
 * Keeps the state behind a dialog that lists labels and lets them be added, edited, deactivated
 * and deleted. Labels and setting groups load together and are joined with the known routines into
 * `entries`. Each kind of change ends in `noteChange`, which remembers it and reads the list
 * again; `getResult` turns that memory into the dialog's result.
 */
import { computed, proxyRefs } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { useItemAction } from '@/common/item/useItemAction'
import { useLoad } from '@/core/http/useLoad'
import { settingGroups } from '../resources/settingGroups'
import { editLabelModal } from './editor/editLabelModal'
import { useLabelDeactivation, useLabelDeletion } from './labelChanges'
import { labelEntriesOf } from './labelEntries'
import { getLabels, type LabelScope } from './labelsApi'

export function useManageLabelsCtrl(scope: LabelScope) {
  const load = useLoad(() => Promise.all([getLabels(scope), settingGroups.getForZub(scope.zubID)]))
  const { data, reload } = load
  // Runs before the first answer too: the defaults then stand in for labels, groups and routines.
  const entries = computed(() => {
    const [labels = [], handle] = data.value ?? []
    return labelEntriesOf(labels, qvFinishSetup.stateOf(scope)?.routines ?? [], handle?.settingGroups ?? [])
  })

  // Not reactive, as it is read only when `getResult` is called. Once true it stays so.
  let hasChanged = false
  function noteChange(): void {
    hasChanged = true
    void reload()
  }
  const deactivation = useLabelDeactivation(scope, noteChange)
  const deletion = useLabelDeletion(scope, noteChange)
  // The editor dialog itself runs as the action's `send`. Its `labelsChanged` arrives in `after`
  // as `isDone`, so closing the editor without a change reads nothing again.
  const { run: change } = useItemAction({
    send: (perform: () => Promise<boolean>) => perform(),
    after: (_, isDone) => isDone && noteChange(),
  })

  const openEditLabelModal = (editLabel?: LabelRecord, makeCopy = false) =>
    change(async () => (await editLabelModal.open({ ...scope, editLabel, makeCopy })).labelsChanged)

  return proxyRefs({
    entries,
    load,
    addLabel: () => openEditLabelModal(),
    editLabel: openEditLabelModal,
    deactivateLabel: deactivation.run,
    deleteLabel: deletion.run,
    // False without a change. After the last label is deleted it is an empty array, which is still
    // truthy, so the opener's check sees the change.
    getResult: () => hasChanged && entries.value.map(({ label }) => label),
  })
}

/*
 * Loads the readings of an asset for a period and lets the member edit and export them. The period
 * is shared: a change to it reloads the list, and the export takes the same bounds. The warning on
 * display starts with the one that the form for a new reading left behind, and each completed
 * modification replaces it.
 */
import { computed, proxyRefs, reactive, ref, watch } from 'vue'
import type { AssetRecord } from '@/common/assets/assetRecord'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { asItIsNow } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { useAction } from '@/core/errors/useAction'
import { saveSpreadsheet } from '@/core/files/spreadsheetFile'
import { useLoad } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { carriedWarning } from './carriedWarning'
import EditMeasurementSheet from './EditMeasurementSheet.vue'
import {
  measurementApi,
  type MeasurementRecord,
  type MeasurementVerdict,
  type Period,
} from './measurementApi'

export function useMeasurements(asset: AssetRecord) {
  // As long as both ends are null, the request carries no bounds.
  const period = reactive<Period>({ periodStart: null, periodEnd: null })
  const load = useLoad(() => measurementApi.getMeasurements(asset.ID, period))
  watch(period, load.reload)

  const reverseSort = ref(false)
  // Taking the warning also removes it, so it does not return when the asset is opened again.
  const warningMessage = ref(carriedWarning.take(asset.ID))
  const measurements = computed(() => load.data.value ?? [])

  // Entries name a member or a group: member 7 in group 3 matches `u_7` as well as `g_3`, and one
  // match is enough. Without a setup nobody may edit.
  const userCanEditMeasurements = computed(() => {
    const { ID } = user.get()
    const own = [`u_${ID}`, ...zubs.getUser2Groups(ID).map((groupID) => `g_${groupID}`)]
    const setup = qvFinishSetup.stateOf({ zubID: asset.zubID, basicSettingsType: 'ppm' })
    const allowed = setup?.settings.basicSettings.allowEditMeasurements ?? []
    return allowed.some((entry) => own.includes(entry))
  })

  // The reading is fetched again before the sheet opens, so that the member edits its present
  // state and not the one in the list.
  const modification = useItemAction({
    ask: (shown: MeasurementRecord) => asItIsNow(measurementApi.getMeasurement(asset.ID, shown), shown),
    async send(_, measurement) {
      const props = { asset, measurement }
      const sheet: DialogHandle<MeasurementVerdict> = dialogs.open(EditMeasurementSheet, props)
      return unlessDismissed(sheet)
    },
    // Without a verdict the former warning stays and nothing is reloaded. A verdict without a
    // warning clears it.
    after(_, verdict) {
      if (!verdict) return
      warningMessage.value = verdict.warningMessage ?? ''
      return load.reload()
    },
  })

  const exportMeasurements = useAction(async () => {
    const answer = await measurementApi.exportMeasurements(asset.ID, period)
    await saveSpreadsheet('Assets Measurement Report', answer)
  })

  // `rows` reverses a copy, so `measurements` keeps the order in which it was loaded.
  return {
    load,
    period,
    measurements,
    rows: computed(() => (reverseSort.value ? measurements.value.toReversed() : measurements.value)),
    reverseSort,
    warningMessage,
    userCanEditMeasurements,
    modifyMeasurement: modification.run,
    exportMeasurements: proxyRefs(exportMeasurements),
  }
}

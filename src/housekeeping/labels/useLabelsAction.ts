import { Tags } from 'lucide'
import { computed } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import type { HousekeepingScreen } from '../binding/useHousekeepingScreen'

/** A screen's menu entry for the label list, for those who manage the selected zub's work. */
export function useLabelsAction({ selectedZub, setup, type }: HousekeepingScreen, onChanged: () => unknown) {
  const openManageLabelsModal = useAction(async () => {
    // Loaded on demand: it brings the checklist editor and the pickers along.
    const { manageLabelsModal } = await import('./manageLabelsModal')
    if (await manageLabelsModal.open({ zubID: selectedZub.value, basicSettingsType: type }).result)
      onChanged()
  })

  return computed(
    (): MenuAction | false =>
      ['manage', 'administrate'].some((action) => rights.hasAccess(selectedZub.value, type, action)) && {
        label: t('Manage labels', 'housekeeping'),
        icon: Tags,
        disabled: !setup.value,
        run: openManageLabelsModal.run,
      },
  )
}

import { computed, ref } from 'vue'
import { isListStyle } from '@/core/settings/savedFiltersOf'
import type { SettingToSave } from '@/core/settings/settingsApi'
import { userSettings } from '@/core/settings/userSettings'
import { isRecord } from '@/lib/wire'
import { parseListStyle, type ListStyle } from './listStyles'

/** A list's own style, which follows the member from device to device. */
export function useListStyle(config?: { module: string; fallback: ListStyle }, filterModule?: string) {
  const offered: ListStyle[] = config ? ['normal', 'compact'] : []
  if (config?.fallback === 'split') offered.unshift('split')

  const saved = computed(() =>
    (config ? userSettings.get(config.module) : [])
      .map(({ settings }) => (isRecord(settings) ? parseListStyle(settings.listStyle) : undefined))
      .find((style) => style && offered.includes(style)),
  )
  const chosen = ref<ListStyle>()
  const listStyle = computed(() => chosen.value ?? saved.value ?? config?.fallback ?? 'normal')

  return {
    listStyle,
    listStyles: offered,

    /** The style applies at once; the promise tells whether it was also saved. */
    async setListStyle(style: ListStyle): Promise<void> {
      if (!config || style === listStyle.value) return
      chosen.value = style
      // A task tool keeps its saved filters in the same module, whose default must stay what it is.
      const place: Pick<SettingToSave, 'settingID' | 'default'> =
        config.module === filterModule
          ? { settingID: userSettings.get(config.module).find(isListStyle)?.ID, default: 0 }
          : { default: 2 }
      await userSettings.setSettingsFor({
        ...place,
        module: config.module,
        title: 'Default setting for listStyle',
        settings: { listStyle: style },
      })
    },
  }
}

/*
 * Drives the push settings screen: it loads the settings, shows edits at once and saves each by
 * itself. Every action hands `change` two functions, one that edits a draft and one that sends the
 * value, and `useInstantSave` runs the sends one after another. Whether the phone permits push is
 * loaded apart from the settings.
 */
import { proxyRefs } from 'vue'
import { useLoad } from '@/core/http/useLoad'
import { pushService } from '@/core/push/pushService'
import { user } from '@/core/session/user'
import { pushFacility } from '@/platform/push/pushFacility'
import { notifications } from '@/shell/notifications/notifications'
import { useInstantSave } from '../useInstantSave'
import { pushSettingsApi, type PushFlag, type PushTimer, type PushType } from './pushSettingsApi'

export function useSettingsPushNotificationsCtrl() {
  const load = useLoad(pushSettingsApi.read)
  const { data } = load
  // `data` is written as well as read: after a successful send, `change` puts the saved settings
  // into it.
  const { settings, change } = useInstantSave(data)
  const { data: hasPermission } = useLoad(() => pushFacility.hasPermission())

  function updateSwitch(name: PushFlag, isOn: boolean): void {
    void change(
      (draft) => (draft[name] = isOn),
      async () => {
        await pushSettingsApi.update(name, isOn)
        // The icon counter is also kept with the user, so a successful save copies it there before
        // the badge is updated. A refused save throws above, and neither happens.
        if (name !== 'iconCounter') return
        user.update({ ...user.get(), iconCounter: isOn })
        pushService.updateBadge(notifications.getBadgeNumber())
      },
    )
  }

  function changeTypeState(type: string, active: boolean): void {
    void change(
      ({ groups }) => {
        // The search runs over all groups, so a type that is listed in two of them changes in
        // both.
        for (const entry of groups.flatMap(({ types }) => types))
          if (entry.type === type) entry.active = active
      },
      () => pushSettingsApi.update(type, active),
    )
  }

  function toggleAll(types: PushType[], active: boolean): void {
    // One request for each type, so that a refused one falls back alone.
    for (const { type } of types) changeTypeState(type, active)
  }

  // Filtering first keeps the list free of duplicates: with 3 and 5 muted, muting 3 again gives 5,
  // 3, and unmuting it gives 5. The whole list is sent.
  function muteZub(zubID: number, isMuted: boolean): void {
    void change(
      (draft) =>
        (draft.muteZubs = [...draft.muteZubs.filter((ID) => ID !== zubID), ...(isMuted ? [zubID] : [])]),
      ({ muteZubs }) => pushSettingsApi.update('muteZubs', muteZubs),
    )
  }

  // The whole timer is sent, even if a single hour or day has changed.
  function updateTimer(edit: (timer: PushTimer) => void): void {
    void change(
      ({ timer }) => edit(timer),
      ({ timer }) => pushSettingsApi.update('timer', timer),
    )
  }

  return proxyRefs({
    settings,
    load,
    hasPermission,
    updateSwitch,
    changeTypeState,
    toggleAll,
    muteZub,
    updateWindow: (edge: 'start' | 'end', hour: number) => updateTimer((timer) => (timer[edge] = hour)),
    updateTimerDay: (day: number, isOn: boolean) => updateTimer((timer) => (timer.weekdays[day] = isOn)),
  })
}
